// Runs the program with its arguments, and returns its exit code.
#pragma once

#include <span>

int runProgram(std::span<char* const> arguments);
