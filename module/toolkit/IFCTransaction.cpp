#include "IFCTransaction.h"

#include "IFCFileOwner.h"
#include "module/toolkit/PublicCall.h"

IFCTransaction::IFCTransaction(IFCFileOwner& owner) : owner_(owner), level_(owner.transactions_.size()) {
    owner_.transactions_.push_back(owner_.uncommitted_.size());
}

IFCTransaction::~IFCTransaction() {
    if (isClone_ || *done_) return;
    if (!isInnermost()) {
        // An exception may be on its way, so there is nobody to throw to.
        dbgWarn("IFC: The transaction is not properly nested.");
    } else if (lastEDMError() == sdaiOutOfStore) {
        // Deleting needs memory too. The transaction around this one may have it again.
        commit();
    } else {
        rollBack();
    }
}

void IFCTransaction::commit() {
    requireOpen();
    owner_.transactions_.pop_back();
    if (owner_.transactions_.empty()) owner_.uncommitted_.clear();
    *done_ = true;
}

void IFCTransaction::rollBack() {
    requireOpen();
    const std::size_t first = owner_.transactions_.back();
    for (std::size_t i = first; i < owner_.uncommitted_.size(); ++i) owner_.uncommitted_[i].Delete();
    owner_.uncommitted_.resize(first);
    owner_.transactions_.pop_back();
    *done_ = true;
}

bool IFCTransaction::isInnermost() const { return level_ + 1 == owner_.transactions_.size(); }

void IFCTransaction::requireOpen(std::source_location caller) const {
    if (*done_) throw InvalidOperationException(caller, "The transaction is already committed or aborted.");
    if (!isInnermost()) throw InvalidOperationException(caller, "The transaction is not properly nested.");
}
