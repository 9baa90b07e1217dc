// Finds the project's own files. Of all tests, only SourceTree.cpp contains the path of the sources, so that checkouts
// can share the compiler's cache for the others.
#pragma once

#include <string>

std::string inSourceTree(const char* path);    // the full path of a file such as "EDM/IFC2X3_TC1.exp"
