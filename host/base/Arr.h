// The host's growable array, and owning forms of it.
#pragma once

#include <memory>
#include <vector>

template <class T>
using Arr = std::vector<T>;

// An array made for the caller.
template <class T>
using ArrReturn = Arr<T>;

// Deletes its elements.
template <class T>
using OwnerArr = Arr<std::unique_ptr<T>>;
