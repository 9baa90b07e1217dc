#include "ImporterIFC.h"

#include "host/base/Exceptions.h"
#include "host/components/Family.h"
#include "host/model/ADocument.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/session/ImportInfoIFC.h"
#include "module/import/session/MaterialTable.h"
#include "module/import/session/ReadingGuard.h"

ImporterIFC::ImporterIFC(InterfaceFileType fileType, ADocument* document)
    : ItfImporter(fileType, document),
      info_(std::make_unique<ImportInfoIFC>(*getImportExportInfo())),
      materials_(std::make_unique<IFCMaterialTableInterface>(document)),
      guard_(std::make_unique<ReadingGuard>()),
      creators_(std::make_unique<ElementCreatorSet>(*this)) {
    if (!document) return;
    for (const Family* family : document->getElements<Family>()) familyNames_.insert(family->getName());
}

ItfImportInfo* ImporterIFC::getImportInfo() const { return info_.get(); }

ImporterIFC::~ImporterIFC() {
    try {
        fileOwner_.close();
    } catch (const std::exception&) {
        // Another session was opened in the meantime, and that has closed the model.
    }
}

ItfGenericError ImporterIFC::beginImport(const AString& path, const AString&, Trf&, bool, bool, const AUnits&, double,
                                         ImportReturnData*, int, AString*) {
    getImportInfo()->reset(true);
    getImportExportInfo()->reset(true);
    getImportExportInfo()->setLinearScale(1);    // until the file says otherwise
    if (const ItfGenericError error = fileOwner_.initializeEDM(false); error != ItfGenericError::Success) return error;
    if (const ItfGenericError error = fileOwner_.readEDMFile(*this, path); error != ItfGenericError::Success) return error;
    fileOwner_.populateInverseMap();
    return ItfGenericError::Success;
}

ItfGenericError ImporterIFC::import(ImportReturnData*, Arr<EntityInfo>*) {
    throw InvalidOperationException(FunctionId::here(), "Making elements from an IFC file is not built yet.");
}

ItfGenericError ImporterIFC::endImport(bool) {
    throw InvalidOperationException(FunctionId::here(), "Ending an import is not built yet.");
}
