// Finds faults in IFC files that a reader accepts silently, but that other programs stumble over.
//
// Types, mandatory attributes and bounds are those of the file's schema. The rules for objects and shapes are the
// conditions that the schema states, and others that hold a building together.
#pragma once

#include <gmock/gmock.h>

#include <string>
#include <vector>

namespace valid {

// Returns a line for each fault, such as "#45 IfcWall 'Wall 1': has no layers". Throws a std::runtime_error if the file
// can't be read.
std::vector<std::string> findFaults(const std::string& path);

}    // namespace valid

inline void expectValid(const std::string& path) { EXPECT_THAT(valid::findFaults(path), ::testing::IsEmpty()) << path; }
