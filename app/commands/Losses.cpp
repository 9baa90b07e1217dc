#include "app/commands/Losses.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <span>
#include <stdexcept>

#include "IFCFileOwner.h"
#include "ImporterIFC.h"
#include "app/commands/Commands.h"
#include "app/commands/ErrorMessages.h"
#include "host/base/FileUtil.h"

void requireNoDataLoss(const std::string& in, const std::string& out, const ImporterIFC& importer,
                       const IFCFileOwner& file) {
    std::error_code ignored;
    const bool isSameFile = std::filesystem::equivalent(in, out, ignored);
    if (isSameFile && !importer.getGenericUserWarnings().empty())
        throw std::runtime_error(out +
                                 " isn't replaced, because the new file might be incomplete. Choose another name.");
    if (file.getLost() == IFCFileOwner::Lost::End && FileUtil::fileExists(out))
        throw std::runtime_error(out + " isn't replaced, because " + in +
                                 " ends too early. Choose another name to save what could be read.");
}

int reportLosses(ItfImporter& filter, const char* path) {
    constexpr std::size_t kMaxTexts = 3, kMaxTextLength = 200;    // a text may list hundreds of walls
    const std::vector<AString> losses = dynamic_cast<const ImporterIFC&>(filter).getLosses();
    if (losses.empty()) return 0;
    std::string line = std::string(path) + " was only partly imported.";
    for (const AString& loss : std::span(losses).first(std::min(losses.size(), kMaxTexts))) {
        const char* const ending = loss.length() > kMaxTextLength ? " …" : loss.endsWith(".") ? "" : ".";
        line += " " + toPrintable(loss.left(kMaxTextLength)) + ending;
    }
    std::fflush(stdout);    // keeps the order if output and errors go to one file
    std::fprintf(stderr, "quorbin: %s%s\n", line.c_str(), losses.size() > kMaxTexts ? " There are more problems." : "");
    return kExitIncomplete;
}

int checkReplacement(ItfImporter& filter, const char* in, const char* out) {
    return runAndReportErrors([&] {
        const auto& importer = dynamic_cast<const ImporterIFC&>(filter);
        requireNoDataLoss(in, out, importer, importer.getFileOwner());
        return 0;
    });
}
