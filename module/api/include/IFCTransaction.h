// Takes an unfinished piece of export back out of the model.
//
// Every entity that is created while a transaction is the innermost open one belongs to it. When it is neither
// committed nor rolled back, its destructor deletes them all, so that an early return leaves no half-made door.
//
//   IFCTransaction transaction(file);
//   IFCAnyHandle door = exportDoor(element);
//   if (Err err = cutOpening(wall, door)) return err;    // the door goes too
//   transaction.commit();
//
// Transactions on one file end in the reverse order of their beginning; anything else is refused with an
// InvalidOperationException and changes nothing. One may outlive the IFCFileOwner that it was made for.
#pragma once

#include <cstddef>
#include <memory>
#include <source_location>
#include <vector>

#include "IFCAnyHandle.h"
#include "QuorbinApi.h"

class IFCFileOwner;

// The entities of all open transactions on a file, and where in that list each transaction begins, the innermost last.
// So committing an inner one is forgetting where it began.
struct IFCOpenTransactions {
    std::vector<IFCAnyHandle> uncommitted;
    std::vector<std::size_t> begins;
};

class QUORBIN_API IFCTransaction {
public:
    explicit IFCTransaction(IFCFileOwner& owner);
    ~IFCTransaction();
    IFCTransaction& operator=(const IFCTransaction&) = delete;

    // The entities go to the enclosing transaction; the outermost one leaves them in the model for good.
    void commit();

    // Deletes the entities, those of committed inner transactions among them.
    void rollBack();

    // Stands for the same transaction and may end it. Its own destructor leaves the transaction alone.
    IFCTransaction* __cloneForAPIOnly() const { return new IFCTransaction(*this); }

private:
    IFCTransaction(const IFCTransaction& original)
        : open_(original.open_), level_(original.level_), done_(original.done_), isClone_(true) {}

    bool isInnermost() const;
    void requireOpen(std::source_location caller = std::source_location::current()) const;

    const std::shared_ptr<IFCOpenTransactions> open_;
    const std::size_t level_;
    const std::shared_ptr<bool> done_ = std::make_shared<bool>(false);
    const bool isClone_ = false;
};
