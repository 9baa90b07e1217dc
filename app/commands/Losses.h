#pragma once

#include <string>

class IFCFileOwner;
class ImporterIFC;

// The program's exit code if it finishes, but something important, such as a product, is missing or couldn't be read.
constexpr int kExitIncomplete = 3;

// Throws a std::runtime_error if writing `out` could destroy data: if it is the same file as `in`, and reading that
// caused warnings, or if it exists and `in` is truncated.
void requireNoDataLoss(const std::string& in, const std::string& out, const ImporterIFC& importer,
                       const IFCFileOwner& file);
