// Where the tests find the project's own files. A function rather than a definition on the compiler's command line,
// so that the compiler's cache serves every checkout.
#pragma once

#include <string>

std::string inSourceTree(const char* path);    // inSourceTree("EDM/IFC2X3_TC1.exp")
