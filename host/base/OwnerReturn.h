// Who deletes an object: the holder of one of these.
#pragma once

#include <memory>

// An object made for the caller.
template <class T>
using OwnerReturn = std::unique_ptr<T>;

template <class T>
using Owner = std::unique_ptr<T>;

// A small object by value, for callers who may want one of their own instead:
//   const Trf place = getUnscaledTransform(session, placement);
//   const OwnerReturn<Trf> place = getUnscaledTransform(session, placement);
template <class T>
class ValueReturn : public T {
public:
    ValueReturn(const T& value) : T(value) {}
    operator OwnerReturn<T>() const { return std::make_unique<T>(*this); }
    const T* operator->() const { return this; }
};
