#include <cstdio>
#include <stdexcept>

#include "ExporterIFCRegistry.h"
#include "app/exporter/BuildingExporter.h"
#include "app/exporter/Exporter.h"
#include "app/exporter/FileFormat.h"
#include "app/exporter/Losses.h"
#include "app/exporter/Problems.h"
#include "app/exporter/Progress.h"
#include "host/document/model/ADocument.h"

namespace {

// Known to the module for as long as this lives. One that failed isn't known any more.
class RegisteredExporter {
public:
    explicit RegisteredExporter(BuildingExporter::Report& report) {
        Owner<IExporterIFC> exporter = std::make_unique<BuildingExporter>(report);
        own_ = exporter.get();
        ExporterIFCRegistry::registerIFCExporter(std::move(exporter));
    }
    ~RegisteredExporter() {
        if (ExporterIFCRegistry::getIExporterIFC() == own_) ExporterIFCRegistry::unregisterCurrentIFCExporter();
    }

private:
    const IExporterIFC* own_;
};

void requireWritableName(const std::string& path) {
    requireUtf8(path);
    chooseFormat(path);
}

void write(ItfExporter& exporter, ADocument& document, const std::string& path, BuildingExporter::Report& report) {
    requireWritableName(path);
    const TerminalProgress progress;
    const RegisteredExporter registered(report);
    if (exporter.beginExport(document.getAUnits(), 0) != ItfGenericError::Success) throw std::runtime_error("the document can't be exported");
    exporter.exportReset(nullptr, 100);
    exporter.doExport(path, &document, nullptr);
    if (exporter.endExport(nullptr, {}) != ItfGenericError::Success)
        throw std::runtime_error(path + " can't be written. " + plainText(document.getFailures().empty() ? AString() : document.getFailures().back().getMessageString()));
}

}  // namespace

int checkTarget(const char* path) {
    try {
        requireWritableName(path);
        return 0;
    } catch (const std::exception& problem) {
        std::fprintf(stderr, "quorbin: %s\n", problem.what());
        return 1;
    }
}

int exportFile(ItfExporter& exporter, ADocument& document, const char* path) {
    try {
        BuildingExporter::Report report;
        write(exporter, document, path, report);
        std::printf("%s\n", path);
        for (const auto& [entity, count] : report.entities) std::printf("  %6d %s\n", count, entity.toUtf8().c_str());
        for (const AString& missing : report.missing) std::fprintf(stderr, "  couldn't be written: %s\n", missing.toUtf8().c_str());
        return report.missing.empty() ? 0 : kIsIncomplete;
    } catch (const std::exception& problem) {
        std::fprintf(stderr, "quorbin: %s\n", problem.what());
        return 1;
    }
}
