// The host's ordered containers. References to items stay valid until the item is erased.
//
// The order of the keys affects exports, and the order in which imports create elements. Keys must be compared exactly,
// because a comparison with a tolerance isn't a strict weak ordering.
#pragma once

#include <functional>
#include <map>
#include <set>

namespace crs {

template <class T, class Less = std::less<T>>
using Set = std::set<T, Less>;
template <class Key, class Value, class Less = std::less<Key>>
using Map = std::map<Key, Value, Less>;
template <class Key, class Value, class Less = std::less<Key>>
using multimap = std::multimap<Key, Value, Less>;

}    // namespace crs

// Containers that functions return by value.
template <class T>
using SetReturn = crs::Set<T>;
template <class Key, class Value>
using MapReturn = crs::Map<Key, Value>;
