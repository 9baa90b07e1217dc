// Finds faults in IFC files: those that the reader logs, and others that it accepts but other programs stumble over.
//
// Types, mandatory attributes and bounds are those of the file's schema. The rules for objects and shapes are
// conditions that the schema states, and others that make a building consistent, for example that each element belongs
// to exactly one container or assembly.
#pragma once

#include <gmock/gmock.h>

#include <string>
#include <vector>

namespace valid {

// Returns a line for each fault, such as "#45 IfcWallStandardCase 'Wall 1': has no layers". Throws a std::runtime_error
// if the file can't be read.
std::vector<std::string> findFaults(const std::string& path);

}    // namespace valid

inline void expectValid(const std::string& path) { EXPECT_THAT(valid::findFaults(path), ::testing::IsEmpty()) << path; }
