// The host's ordered containers. References to elements stay valid until the element is erased.
//
// The order shows in what is written and in which element is created first, so keys compare exactly: a comparison
// within a tolerance is no order.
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

// Made for the caller.
template <class T>
using SetReturn = crs::Set<T>;
template <class Key, class Value>
using MapReturn = crs::Map<Key, Value>;
