// The filter through which the host reads an IFC file into a document.
//
//   ImporterIFC importer(fileType, &document);
//   importer.beginImport(path, {}, placement, false, false, {}, 1, nullptr, 1, nullptr);    // opens the file
//   importer.import(nullptr, nullptr);    // walks it, and creates the elements
//   importer.endImport();                 // warns the user of what is missing, and shows a level
//
// If a step fails, the host's DiagnosticListener usually gets the reason. The readers of the import share a session:
// module/import/session/ImportSession.h.
#pragma once

#include <memory>

#include "IFCFileOwner.h"
#include "IFCWarningAString.h"
#include "QuorbinApi.h"
#include "host/base/ElementId.h"
#include "host/base/Set.h"
#include "host/document/interop/ItfFilter.h"

class ImportSession;
class TemporaryLevels;

class QUORBIN_API ImporterIFC : public ItfImporter {
public:
    explicit ImporterIFC(InterfaceFileType fileType = {}, ADocument* document = nullptr);
    ~ImporterIFC() override;

    // Opens the file at `path`. If `postWarnings` is 1, the warnings are posted to the document when the import ends.
    // The other parameters are ignored.
    ItfGenericError beginImport(const AString& path, const AString& name, Trf& placement, bool, bool,
                                const AUnits& units, double, ImportReturnData* result, int postWarnings,
                                AString*) override;
    // Succeeds even if the project contains nothing that can be imported, but then warns the user.
    ItfGenericError import(ImportReturnData* result, Arr<EntityInfo>* entities) override;
    ItfGenericError endImport(bool showLevelView) override;
    ItfGenericError endImport() override { return endImport(true); }

    ItfImportInfo* getImportInfo() const override;
    IFCFileOwner& getFileOwner() const;

    // Returns -1 for products without an element of their own. For a storey, returns the element with its shape or, if
    // it has none, its level.
    ElementId getElementIdFor(const IFCAnyHandle& product) const;
    // Returns the transform from the document to the world coordinates of the file. Both are in feet.
    Trf getTrfToFile() const;

    void addUserWarning(const AString& text);
    void addLoss(const AString& text);    // if something in the file wasn't imported
    const crs::Set<IFCWarningAString>& getGenericUserWarnings() const;
    crs::Set<IFCWarningAString>& getGenericUserWarningsForWrite();
    bool getWarningFlag() const { return !getGenericUserWarnings().empty(); }
    // Warnings about serious losses, such as missing products or unreadable data.
    Arr<AString> getLosses() const;
    const crs::Set<IFCAnyHandle>& getLeftOut() const;    // entities that couldn't be imported, such as products

    // The session of the current import. Each call of beginImport replaces it.
    ImportSession& getSession() const { return *session_; }

private:
    Err createElements();
    void regenerateAndRemoveFailedElements();
    void showGroundFloor();

    std::unique_ptr<ImportSession> session_;
    const std::unique_ptr<TemporaryLevels> templateLevels_;
    bool postWarningsAtEndOfImport_ = true;
};
