// Owners of entities that nothing refers to yet: what they still hold when they go is deleted from the model.
// An entity has one owner at most, so owners move and are never copied. A transaction may record the same entity
// at the same time; whoever comes second finds it gone, and that is fine.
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

    // Both forget the entity held before; it stays in the model.
    IFCAnyHandleOwner& operator=(IFCAnyHandleOwner&& other) noexcept;
    void acquire(const IFCAnyHandle& handle) { handle_ = handle; }

    IFCAnyHandle& ptr() { return handle_; }
    const IFCAnyHandle& ptr() const { return handle_; }

    // The entity is the caller's from now on.
    IFCAnyHandle relinquish();

    // The entity has found its place in the model.
    void use() { relinquish(); }

private:
    IFCAnyHandle handle_;
};
