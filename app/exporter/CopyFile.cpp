#include <cstdio>
#include <stdexcept>

#include "IFCFileOwner.h"
#include "IFCFileWriteOptions.h"
#include "ImporterIFC.h"
#include "app/exporter/Exporter.h"
#include "app/exporter/Progress.h"
#include "host/base/DiagnosticListener.h"
#include "host/base/FileUtil.h"

namespace {

EDMExportType::Enum chooseFormat(const std::string& path) {
    struct Form { const char* extension; EDMExportType::Enum format; };
    constexpr Form kForms[] = {
        {".ifc",    EDMExportType::Step},
        {".ifcXML", EDMExportType::Xml},
        {".ifcZIP", EDMExportType::ZippedStep},
    };
    for (const Form& form : kForms) {
        if (FileUtil::Split(path).extension.compareNoCase(form.extension) == 0) return form.format;
    }
    throw std::runtime_error(path + " should end in .ifc, .ifcXML or .ifcZIP, which says what to write");
}

// Without the marks that tell developers where a text comes from.
std::string plainText(const AString& text) {
    std::string plain = text.toUtf8();
    for (const std::string mark : {"IFC: ", "EDM Toolkit Error: "}) {
        if (plain.starts_with(mark)) plain.erase(0, mark.size());
    }
    return plain;
}

// The module tells its callers that something failed, and the developers why.
class ReasonListener : public DiagnosticListener {
public:
    void hear(const Diagnostic& diagnostic) override {
        const bool onlySaysWhere = diagnostic.text.startsWith("IFC: EDM: ");
        if (!onlySaysWhere) reason = plainText(diagnostic.text);
    }
    std::string reason = "Nobody knows why.";
};

void read(const std::string& path, IFCFileOwner& file, ImporterIFC& importer) {
    if (!FileUtil::fileExists(path)) throw std::runtime_error("there is no file " + path);
    const Progress progress("Reading " + path);
    ReasonListener listener;
    if (file.initializeEDM(false) != ItfGenericError::Success)
        throw std::runtime_error("the schemas can't be loaded. " + listener.reason);
    if (file.readEDMFile(importer, path) == ItfGenericError::Success) return;
    const std::string log = path + ".log";
    const std::string seeLog = FileUtil::fileExists(log) ? " There may be more in " + log + "." : "";
    throw std::runtime_error(path + " can't be read. " + listener.reason + seeLog);
}

void report(const std::string& path, const ImporterIFC& importer) {
    for (const AString& warning : importer.getUserWarnings()) std::fprintf(stderr, "%s\n", warning.toUtf8().c_str());
    if (importer.getUserWarnings().empty())
        std::fprintf(stderr, "%s was read without errors or warnings. Its log is %s.log.\n", path.c_str(), path.c_str());
}

void write(const IFCFileOwner& file, const std::string& path) {
    const Progress progress("Writing " + path);
    IFCFileWriteOptions options;
    options.setFileName(path);
    options.setFileFormat(chooseFormat(path));
    try {
        file.write(options);
    } catch (const std::exception& problem) {
        throw std::runtime_error(path + " can't be written. " + plainText(problem.what()));
    }
}

}  // namespace

int copyFile(const char* in, const char* out) {
    try {
        chooseFormat(out);    // before the work of reading
        IFCFileOwner file;
        ImporterIFC importer;
        read(in, file, importer);
        report(in, importer);
        write(file, out);
        file.close();
        return 0;
    } catch (const std::exception& problem) {
        std::fprintf(stderr, "quorbin: %s\n", problem.what());
        return 1;
    }
}
