// Lists the faults of IFC files. The exit code is 1 if there are any, or if a file can't be read.
//
//   build/test/bin/check-ifc house.ifc
#include <cstdio>
#include <exception>
#include <span>

#include "tests/valid/FindFaults.h"

int main(int count, char** arguments) {
    bool areAllValid = true;
    for (const char* file : std::span(arguments, count).subspan(1)) {
        try {
            const std::vector<std::string> faults = valid::findFaults(file);
            for (const std::string& fault : faults) std::printf("%s: %s\n", file, fault.c_str());
            std::printf("%s: %zu faults\n", file, faults.size());
            areAllValid &= faults.empty();
        } catch (const std::exception& problem) {
            std::fprintf(stderr, "%s\n", problem.what());
            areAllValid = false;
        }
    }
    return areAllValid ? 0 : 1;
}
