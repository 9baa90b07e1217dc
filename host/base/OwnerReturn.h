// Smart pointers that own an object, and a return type that can be converted to one.
#pragma once

#include <memory>

// A new object that a function returns to its caller.
template <class T>
using OwnerReturn = std::unique_ptr<T>;

template <class T>
using Owner = std::unique_ptr<T>;

// A small object that is returned by value or, if the caller prefers, as an owning pointer:
//   const Trf place = getUnscaledTransform(session, placement);
//   const OwnerReturn<Trf> place = getUnscaledTransform(session, placement);
template <class T>
class ValueReturn : public T {
public:
    ValueReturn(const T& value) : T(value) {}
    operator OwnerReturn<T>() const { return std::make_unique<T>(*this); }
    const T* operator->() const { return this; }
};
