// Who deletes an object: the holder of one of these.
#pragma once

#include <memory>

// An object made for the caller.
template <class T> using OwnerReturn = std::unique_ptr<T>;

template <class T> using Owner = std::unique_ptr<T>;
