// Finds the project's own files. Only SourceTree.cpp is compiled with their path, so that several checkouts can share
// the compiler's cache for all other tests.
#pragma once

#include <string>

std::string inSourceTree(const char* path);    // the full path of a file such as "EDM/IFC2X3_TC1.exp"
