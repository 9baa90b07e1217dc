// Filters read or write a file format for the host. An extension provides them, and the host calls, in this order:
//
//   import:  beginImport, import, endImport
//   export:  setIFCOptions (optional), beginExport, exportReset (optional), doExport, endExport
#pragma once

#include <memory>

#include "host/base/ItfGenericError.h"
#include "host/document/interop/Exporter.h"
#include "host/document/interop/IFCFileTypes.h"
#include "host/document/interop/ItfInfo.h"

class ADocument;
class Element;
class GVisitor;

enum class FilterKind { Import = 401, Export = 402 };

class ItfFilter {
public:
    ItfFilter() = default;
    ItfFilter(InterfaceFileType fileType, FilterKind kind, ADocument* document)
        : fileType_(fileType), kind_(kind), document_(document) {}
    virtual ~ItfFilter();
    ItfFilter(const ItfFilter&) = delete;
    ItfFilter& operator=(const ItfFilter&) = delete;

    InterfaceFileType getFileType() const { return fileType_; }
    FilterKind getKind() const { return kind_; }
    ADocument* getDocument() const { return document_; }

private:
    InterfaceFileType fileType_{};
    FilterKind kind_ = FilterKind::Import;
    ADocument* document_ = nullptr;
};

// Results of an import, for hosts that show them. This host doesn't, so both are empty.
struct ImportReturnData {};
struct EntityInfo {};

class ItfImporter : public ItfFilter {
public:
    ItfImporter(InterfaceFileType fileType, ADocument* document);
    ~ItfImporter() override;

    virtual ItfImportInfo* getImportInfo() const { return importInfo_.get(); }
    ItfImportExportInfo* getImportExportInfo() const { return importExportInfo_.get(); }

    virtual ItfGenericError beginImport(const AString& path, const AString& name, Trf& placement, bool, bool,
                                        const AUnits& units, double, ImportReturnData* result, int postWarnings,
                                        AString*) = 0;
    virtual ItfGenericError import(ImportReturnData* result, std::vector<EntityInfo>* entities) = 0;
    virtual ItfGenericError endImport(bool showLevelView) = 0;
    virtual ItfGenericError endImport() = 0;

private:
    const std::unique_ptr<ItfImportExportInfo> importExportInfo_;
    const std::unique_ptr<ItfImportInfo> importInfo_;    // refers to importExportInfo_
};

// The host's own exporter, which is called if no external exporter is registered. This host has none, so the call
// fails.
namespace ZolviAPILinkBinder {
Err exportIFC(ADocument* document, ItfFilter& filter, DBView* view);
}

class ItfExporter : public ItfFilter {
public:
    using ItfFilter::ItfFilter;
    ~ItfExporter() override;

    virtual ItfExportInfo* getExportInfo() const = 0;
    virtual std::unique_ptr<GVisitor> createGNodeExporter(Exporter* exporter) = 0;
    virtual Err exportElement(Exporter* exporter, Element* element, const GRep* graphics) = 0;
    virtual ItfGenericError beginExport(const AUnits& units, int spaceBoundaryLevel) = 0;
    virtual void doExport(const AString& fileName, ADocument* document, DBView* view) = 0;
    virtual ItfGenericError endExport(Exporter* exporter, const AString&) = 0;
    // Sets the scale of the view, 100 for 1:100. What was already exported is kept.
    virtual void exportReset(Exporter* exporter, double scaleDenominator) = 0;
    virtual void setIFCOptions(const std::map<AString, AString>& options) = 0;
};
