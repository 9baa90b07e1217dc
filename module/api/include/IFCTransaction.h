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
// InvalidOperationException and changes nothing.
#pragma once

#include <cstddef>
#include <source_location>

#include "QuorbinApi.h"

class IFCFileOwner;

class QUORBIN_API IFCTransaction {
public:
    explicit IFCTransaction(IFCFileOwner& owner);
    ~IFCTransaction();
    IFCTransaction(const IFCTransaction&) = delete;
    IFCTransaction& operator=(const IFCTransaction&) = delete;

    // The entities go to the enclosing transaction; the outermost one leaves them in the model for good.
    void commit();

    // Deletes the entities, those of committed inner transactions among them.
    void rollBack();

private:
    bool isInnermost() const;
    void requireOpen(std::source_location caller = std::source_location::current()) const;
    void end();

    IFCFileOwner& owner_;
    std::size_t level_;
    bool done_ = false;
};
