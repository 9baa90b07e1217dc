// Owns several entities in numbered slots. See IFCAnyHandleOwner.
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
    void acquireOne(IFCAnyHandleOwner& owner);    // `owner` is then empty

    // Replaces the entities held before, which stay in the model.
    void acquireAll(const Arr<IFCAnyHandle>& handles);

    int size() const { return static_cast<int>(handles_.size()); }
    const IFCAnyHandle& ptr(int index) const { return handles_[index]; }
    IFCAnyHandle getHandle(int index) const { return handles_[index]; }

    // Releases the entity to the caller. Its slot remains, but is empty.
    IFCAnyHandle relinquish(int index);

    // Replaces the contents of `handles` with all slots, including empty ones, and leaves this array empty.
    void relinquishAll(Arr<IFCAnyHandle>* handles);

    // Deletes all entities that weren't released, even if the model refers to them, and removes all slots.
    void deleteUnusedHandles();

private:
    std::vector<IFCAnyHandle> handles_;
};
