// What a new file will lack of the one that it was made from.
#pragma once

#include <string>

class IFCFileOwner;
class ImporterIFC;

// The program's exit code when a product, a part of its shape, or something that can't be read is missing.
constexpr int kIsIncomplete = 3;

// What couldn't be read of a model is still in its file. And where a download was cut short, the target may be the
// whole building from the last time. Throws a std::runtime_error rather than have either replaced.
void protectOldFile(const std::string& in, const std::string& out, const ImporterIFC& importer,
                    const IFCFileOwner& file);
