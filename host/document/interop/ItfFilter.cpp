#include "host/base/Diagnostics.h"
#include "host/document/interop/Extension.h"

ItfFilter::~ItfFilter() = default;
ItfExporter::~ItfExporter() = default;
ItfImporter::~ItfImporter() = default;
Morvane::Platform::Runtime::IExtension::~IExtension() = default;
IImportExportExtension::~IImportExportExtension() = default;

ItfImporter::ItfImporter(InterfaceFileType fileType, ADocument* document)
    : ItfFilter(fileType, FilterKind::Import, document), importExportInfo_(std::make_unique<ItfImportExportInfo>()),
      importInfo_(std::make_unique<ItfImportInfo>(*importExportInfo_)) {}

Err ZolviAPILinkBinder::exportIFC(ADocument*, ItfFilter&, DBView*) {
    dbgWarn(DbgSeverity::Serious, "No exporter is registered, and the host has none of its own.");
    return 1;
}
