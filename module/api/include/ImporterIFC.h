// The import session: the filter through which the host reads an IFC file into a document.
//
//   importer.beginImport(path, …);     // opens the file
//   importer.import(…);                // makes the elements
//   importer.endImport();
//
// So far it opens the file. Making elements is not built yet.
#pragma once

#include "IFCFileOwner.h"
#include "IFCWarningAString.h"
#include "QuorbinApi.h"
#include "host/interop/ItfFilter.h"

class QUORBIN_API ImporterIFC : public ItfImporter {
public:
    explicit ImporterIFC(InterfaceFileType fileType = {}, ADocument* document = nullptr);
    ~ImporterIFC() override;

    // Needs the path alone.
    ItfGenericError beginImport(const AString& path, const AString& name, Trf& placement, bool, bool, const AUnits& units,
                                double, ImportReturnData* result, int postMode, AString*) override;
    ItfGenericError import(ImportReturnData* result, Arr<EntityInfo>* entities) override;
    ItfGenericError endImport(bool showLevelView) override;
    ItfGenericError endImport() override { return endImport(true); }

    // The model that was read.
    IFCFileOwner& getFileOwner() { return fileOwner_; }

    // Shown at the end of the import, each text once.
    const crs::Set<IFCWarningAString>& getUserWarnings() const { return userWarnings_; }
    void addUserWarning(const AString& text) { userWarnings_.insert(text); }

private:
    IFCFileOwner fileOwner_;
    crs::Set<IFCWarningAString> userWarnings_;
};
