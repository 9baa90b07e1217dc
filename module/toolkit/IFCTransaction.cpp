#include "IFCTransaction.h"

#include "IFCFileOwner.h"
#include "module/toolkit/PublicCall.h"

IFCTransaction::IFCTransaction(IFCFileOwner& owner) : open_(owner.transactions_), depth_(open_->begins.size()) {
    open_->begins.push_back(open_->uncommitted.size());
}

IFCTransaction::~IFCTransaction() {
    if (isClone_ || *hasEnded_) return;
    if (!isInnermost()) {
        // Throwing isn't possible here, because an exception may already be active.
        dbgWarn("IFC: The transaction is not properly nested.");
    } else if (lastEDMError() == sdaiOutOfStore) {
        // Deleting also needs memory. Leave the entities to the enclosing transaction, which may have enough of it
        // later. Without one, they stay in the model.
        commit();
    } else {
        rollBack();
    }
}

void IFCTransaction::commit() {
    requireOpen();
    open_->begins.pop_back();
    if (open_->begins.empty()) open_->uncommitted.clear();
    *hasEnded_ = true;
}

void IFCTransaction::rollBack() {
    requireOpen();
    const std::size_t first = open_->begins.back();
    for (std::size_t i = first; i < open_->uncommitted.size(); ++i) open_->uncommitted[i].Delete();
    open_->uncommitted.resize(first);
    open_->begins.pop_back();
    *hasEnded_ = true;
}

bool IFCTransaction::isInnermost() const { return depth_ + 1 == open_->begins.size(); }

void IFCTransaction::requireOpen(std::source_location caller) const {
    if (*hasEnded_) throw InvalidOperationException(caller, "The transaction is already committed or aborted.");
    if (!isInnermost()) throw InvalidOperationException(caller, "The transaction is not properly nested.");
}
