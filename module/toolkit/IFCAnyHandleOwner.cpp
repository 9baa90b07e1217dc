#include "IFCAnyHandleOwner.h"

#include <utility>

#include "IFCAnyHandleOwnerArr.h"
#include "module/toolkit/PublicCall.h"

IFCAnyHandleOwner::~IFCAnyHandleOwner() { handle_.Delete(); }

IFCAnyHandleOwner& IFCAnyHandleOwner::operator=(IFCAnyHandleOwner&& other) noexcept {
    handle_ = other.relinquish();
    return *this;
}

IFCAnyHandle IFCAnyHandleOwner::relinquish() { return std::exchange(handle_, IFCAnyHandle()); }

IFCAnyHandleOwnerArr::~IFCAnyHandleOwnerArr() { deleteUnusedHandles(); }

void IFCAnyHandleOwnerArr::acquireOne(const IFCAnyHandle& handle) { handles_.push_back(handle); }

void IFCAnyHandleOwnerArr::acquireOne(IFCAnyHandleOwner& owner) { handles_.push_back(owner.relinquish()); }

void IFCAnyHandleOwnerArr::acquireAll(const std::vector<IFCAnyHandle>& handles) {
    handles_.assign(handles.begin(), handles.end());
}

IFCAnyHandle IFCAnyHandleOwnerArr::relinquish(int index) { return std::exchange(handles_[index], IFCAnyHandle()); }

void IFCAnyHandleOwnerArr::relinquishAll(std::vector<IFCAnyHandle>* handles) {
    requireArgument(handles, "pArr");
    handles->clear();
    for (const IFCAnyHandle& handle : handles_) handles->push_back(handle);
    handles_.clear();
}

void IFCAnyHandleOwnerArr::deleteUnusedHandles() {
    for (IFCAnyHandle& handle : handles_) handle.Delete();
    handles_.clear();
}
