// The host's dynamic array.
#pragma once

#include <memory>
#include <vector>

template <class T>
using Arr = std::vector<T>;

// A new array that a function returns to its caller.
template <class T>
using ArrReturn = Arr<T>;

// An array of pointers that owns the objects.
template <class T>
using OwnerArr = Arr<std::unique_ptr<T>>;
