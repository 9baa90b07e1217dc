// Owner of many entities, in slots: see IFCAnyHandleOwner.
#pragma once

#include <vector>

#include "IFCAnyHandle.h"
#include "QuorbinApi.h"
#include "host/base/Arr.h"

class IFCAnyHandleOwner;

class QUORBIN_API IFCAnyHandleOwnerArr {
public:
    IFCAnyHandleOwnerArr() = default;
    ~IFCAnyHandleOwnerArr();
    IFCAnyHandleOwnerArr(const IFCAnyHandleOwnerArr&) = delete;
    IFCAnyHandleOwnerArr& operator=(const IFCAnyHandleOwnerArr&) = delete;

    void acquireOne(const IFCAnyHandle& handle);
    void acquireOne(IFCAnyHandleOwner& owner);    // which then owns nothing

    // In place of those held before, which stay in the model.
    void acquireAll(const Arr<IFCAnyHandle>& handles);

    int size() const { return static_cast<int>(handles_.size()); }
    const IFCAnyHandle& ptr(int index) const { return handles_[index]; }
    IFCAnyHandle getHandle(int index) const { return handles_[index]; }

    // The entity is the caller's from now on. Its slot stays, empty.
    IFCAnyHandle relinquish(int index);

    // Puts all slots, empty ones included, in place of what the array held.
    void relinquishAll(Arr<IFCAnyHandle>* handles);

    void deleteUnusedHandles();

private:
    std::vector<IFCAnyHandle> handles_;
};
