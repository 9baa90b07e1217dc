#include "tests/SourceTree.h"

std::string inSourceTree(const char* path) { return std::string(SOURCE_DIR "/") + path; }
