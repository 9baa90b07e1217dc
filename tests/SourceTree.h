// Finds the project's own files. The path is compiled into SourceTree.cpp instead of being defined for all tests, so
// that the compiler's cache serves every checkout.
#pragma once

#include <string>

std::string inSourceTree(const char* path);    // inSourceTree("EDM/IFC2X3_TC1.exp")
