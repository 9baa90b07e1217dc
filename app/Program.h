// What the program does with its arguments. Returns its exit code.
#pragma once

#include <span>

int runProgram(std::span<char* const> typed);
