// Removes unfinished parts of an export from the model again.
//
// An entity belongs to the transaction that is innermost when it's created. Unless a transaction is committed, its
// destructor deletes its entities, so that an early return leaves no half-made door. Only if the toolkit has run out of
// memory, it commits instead, because deleting needs memory, too.
//
//   IFCTransaction transaction(file);
//   IFCAnyHandle door = exportDoor(element);
//   if (Err err = cutOpening(wall, door)) return err;    // the door is deleted, too
//   transaction.commit();
//
// Transactions on one file must end in reverse order. Otherwise nothing changes: `commit` and `rollBack` throw an
// InvalidOperationException, and the destructor only warns. A transaction may outlive its IFCFileOwner.
#pragma once

#include <cstddef>
#include <memory>
#include <source_location>
#include <vector>

#include "IFCAnyHandle.h"
#include "QuorbinApi.h"

class IFCFileOwner;

// The entities of all open transactions on a file, and the index at which each transaction begins, the innermost last.
// Committing an inner one only removes its index.
struct IFCOpenTransactions {
    std::vector<IFCAnyHandle> uncommitted;
    std::vector<std::size_t> begins;
};

class QUORBIN_API IFCTransaction {
public:
    explicit IFCTransaction(IFCFileOwner& owner);
    ~IFCTransaction();
    IFCTransaction& operator=(const IFCTransaction&) = delete;

    // Hands the entities to the enclosing transaction or, without one, leaves them in the model for good.
    void commit();

    // Deletes the entities, including those of committed inner transactions.
    void rollBack();

    // The clone refers to the same transaction and can end it. Its destructor leaves the transaction alone.
    IFCTransaction* __cloneForAPIOnly() const { return new IFCTransaction(*this); }

private:
    IFCTransaction(const IFCTransaction& original)
        : open_(original.open_), depth_(original.depth_), hasEnded_(original.hasEnded_), isClone_(true) {}

    bool isInnermost() const;
    void requireOpen(std::source_location caller = std::source_location::current()) const;

    const std::shared_ptr<IFCOpenTransactions> open_;
    const std::size_t depth_;
    const std::shared_ptr<bool> hasEnded_ = std::make_shared<bool>(false);
    const bool isClone_ = false;
};
