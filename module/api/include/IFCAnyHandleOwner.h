// Owns an entity that nothing refers to yet, and deletes it from the model when destroyed. An entity has at most one
// owner, so owners can be moved but not copied. A transaction may delete the same entity, which does no harm.
//
//   IFCAnyHandleOwner profile(createOutline(column));
//   if (!canExtrude(profile.ptr())) return {};    // the profile is deleted
//   return file.createExtrudedAreaSolid(profile.relinquish(), position, up, height);
#pragma once

#include "IFCAnyHandle.h"
#include "QuorbinApi.h"

class QUORBIN_API IFCAnyHandleOwner {
public:
    IFCAnyHandleOwner() = default;
    explicit IFCAnyHandleOwner(const IFCAnyHandle& handle) : handle_(handle) {}
    IFCAnyHandleOwner(IFCAnyHandleOwner&& other) noexcept : handle_(other.relinquish()) {}
    ~IFCAnyHandleOwner();

    // Both release the previous entity, which stays in the model.
    IFCAnyHandleOwner& operator=(IFCAnyHandleOwner&& other) noexcept;
    void acquire(const IFCAnyHandle& handle) { handle_ = handle; }

    IFCAnyHandle& ptr() { return handle_; }
    const IFCAnyHandle& ptr() const { return handle_; }

    // Releases the entity to the caller.
    IFCAnyHandle relinquish();

    // Releases the entity, because the model refers to it now.
    void use() { relinquish(); }

private:
    IFCAnyHandle handle_;
};
