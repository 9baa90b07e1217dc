// The filter through which the host reads an IFC file into a document.
//
//   ImporterIFC importer(fileType, &document);
//   importer.beginImport(path, {}, placement, false, false, {}, 1, nullptr, 1, nullptr);    // opens the file
//   importer.import(nullptr, nullptr);    // walks it, and creates the elements
//   importer.endImport();                 // tells the user what is missing, and shows a level
//
// A DiagnosticListener of the host hears why one of them fails. What the readers of the import share is in its
// session: module/import/session/ImportSession.h.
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

    // Needs the path alone. With the post mode 1 the warnings become failures of the document when the import ends.
    ItfGenericError beginImport(const AString& path, const AString& name, Trf& placement, bool, bool,
                                const AUnits& units, double, ImportReturnData* result, int postMode, AString*) override;
    // Success also for a file without any building, of which the user is told.
    ItfGenericError import(ImportReturnData* result, Arr<EntityInfo>* entities) override;
    ItfGenericError endImport(bool showLevelView) override;
    ItfGenericError endImport() override { return endImport(true); }

    ItfImportInfo* getImportInfo() const override;
    IFCFileOwner& getFileOwner() const;

    // -1 for what was left out, and for parts that belong to another product's element. A storey is its level or, when
    // it has a shape, the element that shows that.
    ElementId getElementIdFor(const IFCAnyHandle& product) const;
    // From the document, which begins at the site, to the coordinates of the file. Both in feet.
    Trf getTrfToFile() const;

    // What the user will be told.
    void addUserWarning(const AString& text);
    void addLoss(const AString& text);    // when something of the file is missing
    const crs::Set<IFCWarningAString>& getGenericUserWarnings() const;
    crs::Set<IFCWarningAString>& getGenericUserWarningsForWrite();
    bool getWarningFlag() const { return !getGenericUserWarnings().empty(); }    // whether there is any yet
    // Those that tell of missing products, of missing parts of their shapes, and of what couldn't be read. Without any,
    // all products are there whole.
    Arr<AString> getLosses() const;
    const crs::Set<IFCAnyHandle>& getLeftOut() const;    // entities that can't be imported, or shown as they are

    // Each beginImport starts another one.
    ImportSession& getSession() const { return *session_; }

private:
    Err createElements();
    void settle();
    void showGroundFloor();

    std::unique_ptr<ImportSession> session_;
    const std::unique_ptr<TemporaryLevels> documentLevels_;
    bool postWarningsAtEndOfImport_ = true;
};
