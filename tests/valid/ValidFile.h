// What makes an IFC file invalid: faults that readers accept without a word, and other programs stumble over.
//
// Kinds, mandatory attributes and bounds are those of the file's schema. The rules for objects and shapes are the ones
// that the schema states as conditions, and those that keep a building in one piece.
#pragma once

#include <gmock/gmock.h>

#include <string>
#include <vector>

namespace valid {

// One line each, "#45 IfcWall 'Wall 1': …". Throws a std::runtime_error for what can't be read at all.
std::vector<std::string> findFaults(const std::string& path);

}    // namespace valid

inline void expectValid(const std::string& path) { EXPECT_THAT(valid::findFaults(path), ::testing::IsEmpty()) << path; }
