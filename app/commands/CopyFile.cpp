#include <cstdio>
#include <stdexcept>

#include "IFCFileOwner.h"
#include "IFCFileWriteOptions.h"
#include "ImporterIFC.h"
#include "app/commands/Commands.h"
#include "app/commands/Losses.h"
#include "app/commands/ErrorMessages.h"
#include "app/commands/Progress.h"
#include "host/base/FileUtil.h"

namespace {

void read(const std::string& path, IFCFileOwner& file, ImporterIFC& importer) {
    requireFile(path);
    const ElapsedTimeDisplay display("Reading " + path);
    ReasonListener listener;
    if (file.initializeEDM(false) != ItfGenericError::Success)
        throw std::runtime_error("the schemas can't be loaded. " + listener.reason);
    if (file.readEDMFile(importer, path) != ItfGenericError::Success)
        throw std::runtime_error(path + " can't be read. " + listener.reason);
}

void reportWarnings(const std::string& path, const ImporterIFC& importer) {
    for (const AString& warning : importer.getGenericUserWarnings())
        std::fprintf(stderr, "%s\n", toPrintable(warning).c_str());
    if (!importer.getGenericUserWarnings().empty()) return;
    const std::string log = path + ".log";    // may be missing if the folder is write-protected
    const std::string logHint = FileUtil::fileExists(log) ? " Its log is " + log + "." : "";
    std::fprintf(stderr, "%s was read without errors or warnings.%s\n", path.c_str(), logHint.c_str());
}

int reportIncompleteCopy(const std::string& in, const std::string& out, const ImporterIFC& importer) {
    if (importer.getLosses().empty()) return 0;
    std::fprintf(stderr, "quorbin: %s was written without the parts that couldn't be read from %s\n", out.c_str(),
                 in.c_str());
    return kExitIncomplete;
}

void write(const IFCFileOwner& file, const std::string& path, EDMExportType::Enum format) {
    const ElapsedTimeDisplay display("Writing " + path);
    IFCFileWriteOptions options;
    options.setFileName(path);
    options.setFileFormat(format);
    ReasonListener listener;
    try {
        file.write(options);
    } catch (const std::exception& problem) {
        const std::string& reason = listener.reason.empty() ? toUserMessage(problem.what()) : listener.reason;
        throw std::runtime_error(path + " can't be written. " + reason);
    }
}

}    // namespace

int copyFile(const char* in, const char* out) {
    return runAndReportErrors([&] {
        const EDMExportType::Enum format = checkTargetAndGetFormat(out);    // checked before the long work of reading
        IFCFileOwner file;
        ImporterIFC importer;
        read(in, file, importer);
        reportWarnings(in, importer);
        requireNoDataLoss(in, out, importer, file);
        write(file, out, format);
        file.close();
        return reportIncompleteCopy(in, out, importer);
    });
}
