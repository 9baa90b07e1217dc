/*
 * Runs three groups of checks over one CheckedFile, whose fault list collects the results.
 */
#include "tests/valid/FindFaults.h"

#include "tests/valid/Rules.h"

std::vector<std::string> valid::findFaults(const std::string& path) {
    CheckedFile file(path);
    checkAttributes(file);
    checkObjects(file);
    checkShapes(file);
    return file.faults;
}
