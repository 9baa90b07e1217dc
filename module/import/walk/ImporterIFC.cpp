#include "ImporterIFC.h"

#include "host/base/Resources.h"
#include "host/document/model/Names.h"
#include "host/document/model/Phases.h"
#include "host/elements/components/Family.h"
#include "host/elements/sketch/DBView.h"
#include "host/elements/sketch/DatumPlane.h"
#include "host/geometry/solids/Solids.h"
#include "module/common/IFCDiagnostics.h"
#include "module/common/NamedAttributes.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/creation/families/StructuralShapes.h"
#include "module/import/products/WallJoins.h"
#include "module/import/session/CategoryChoice.h"
#include "module/import/session/ImportInfoIFC.h"
#include "module/import/session/ImportResult.h"
#include "module/import/session/ProgressIndicatorWrapper.h"
#include "module/import/session/ReadingGuard.h"
#include "module/import/shapes/looks/MaterialTable.h"
#include "module/import/walk/ProjectWalk.h"
#include "module/import/walk/TemporaryLevels.h"

// The host knows one code for whatever goes wrong after the file was read.
static constexpr ItfGenericError kImportFailed{-1};

// On curved cuts that come to nothing, while products are read and again when the document settles. Real buildings waste none.
static constexpr std::chrono::seconds kTimeToWaste{5};

ImporterIFC::ImporterIFC(InterfaceFileType fileType, ADocument* document)
    : ItfImporter(fileType, document),
      info_(std::make_unique<ImportInfoIFC>(*getImportExportInfo())),
      materials_(std::make_unique<IFCMaterialTableInterface>(document)),
      wallJoins_(std::make_unique<IFCWallJoinHints>()),
      structuralShapes_(std::make_unique<StructuralShapes>()),
      guard_(std::make_unique<ReadingGuard>()),
      categories_(std::make_unique<KnownCategories>()),
      creators_(std::make_unique<ElementCreatorSet>(*this)),
      documentLevels_(std::make_unique<TemporaryLevels>()) {
    if (!document) return;
    for (const Family* family : document->getElements<Family>()) familyNames_.try_emplace(family->getName(), 1);
}

ImporterIFC::~ImporterIFC() {
    try {
        fileOwner_.close();
    } catch (const std::exception&) {
        // Another session was opened in the meantime, and that has closed the model.
    }
}

ItfImportInfo* ImporterIFC::getImportInfo() const { return info_.get(); }

// --- beginning -------------------------------------------------------------------------------------------------------

ItfGenericError ImporterIFC::beginImport(const AString& path, const AString& name, Trf&, bool, bool, const AUnits&, double,
                                         ImportReturnData*, int postMode, AString*) {
    getImportInfo()->reset(true);
    getImportExportInfo()->reset(true);
    setLengthScale(1);    // until the file says otherwise
    setAngleScale(1);
    postsWarnings_ = postMode == 1;
    voidedElements_.clear();
    materials_->reset();
    fileName_ = name;
    if (const ItfGenericError error = fileOwner_.initializeEDM(false); error != ItfGenericError::Success) return error;
    if (const ItfGenericError error = fileOwner_.readEDMFile(*this, path); error != ItfGenericError::Success) return error;
    fileOwner_.populateInverseMap();
    return ItfGenericError::Success;
}

// --- importing -------------------------------------------------------------------------------------------------------

void ImporterIFC::readVoidedElements() {
    voidedElements_.clear();
    IFCHandles relations;
    fileOwner_.getEDMModel().getEntityList(IFCEntityType::IfcRelVoidsElement, relations, IFCSubtypes::Include);
    for (const IFCAnyHandle& relation : relations) {
        const IFCAnyHandle element = relation.get("RelatingBuildingElement"), opening = getRelatedOpeningElement(relation);
        if (element.hasValue() && opening.hasValue()) voidedElements_.emplace(element.stepId(), opening);
    }
}

ItfGenericError ImporterIFC::import(ImportReturnData*, Arr<EntityInfo>*) {
    ADocument* const document = getDocument();
    IFCHandles projects;
    fileOwner_.getEDMModel().getEntityList(IFCEntityType::IfcProject, projects, IFCSubtypes::Exclude);
    const std::vector<AllProjectPhases*> phases = document ? document->getElements<AllProjectPhases>() : std::vector<AllProjectPhases*>();
    if (projects.empty() || phases.empty() || !phases.front()->getLastPhaseId().isValid()) return kImportFailed;

    const CurvedCutTime cutTime(kTimeToWaste);
    const UserSettingAccessMgr builtNow(*document, phases.front()->getLastPhaseId());
    openingCategory_ = getOrCreateLineSubcategory(*document, AString::loadString(IDS_GENERIC_MODEL),
                                                  AString::loadString(IDS_IFC_OPENING_ELEMENTS));
    readVoidedElements();
    info_->readStyledItems(fileOwner_.getEDMModel());
    const Err err = processIFCProject(projects.front(), *this);
    if (err == kUnsupported) {
        addUserWarning(AString::loadString(IDS_IFC_NO_BUILDING_ELEMENTS));
        return ItfGenericError::Success;
    }
    return err || createElements() ? kImportFailed : ItfGenericError::Success;
}

Err ImporterIFC::createElements() {
    ADocument& document = *getDocument();
    ProgressIndicatorWrapper progress(AString::loadString(IDS_PROGRESS_IMPORT));
    if (Err err = progress.setRange(0, 1000)) return err;
    documentLevels_->moveAside(document, !creators_->hasLevelCreator());
    NewItemNumber::getFor(document).setLastItemNumber(OST_Levels, {});    // storeys without a name count from the first
    const Err err = creators_->createAllElements(document, progress);
    if (err) return documentLevels_->restoreNames(document), err;
    // Pipes and bridges may come without storeys, and users still need a plan to see them on.
    if (findAllLevels(document).empty()) creators_->getElementIdForCreator(document, defaultLevelCreatorId);
    return 0;
}

ElementId ImporterIFC::getElementIdFor(const IFCAnyHandle& product) const {
    return product.hasValue() ? creators_->findElementId(product.stepId()) : ElementId();
}

Trf ImporterIFC::getTrfToFile() const {
    Trf toFile = info_->getTrfToSite();
    if (toFile.invert()) return {};    // never: it is an inverse itself
    toFile.origin *= getLengthScale();
    return toFile;
}

// --- ending ----------------------------------------------------------------------------------------------------------

// The plan of the ground floor, or of what is nearest to it.
Err ImporterIFC::showGroundFloor() {
    ADocument& document = *getDocument();
    const Level* ground = nullptr;
    for (const Level* level : findAllLevels(document)) {
        if (documentLevels_->contains(level->getId())) continue;
        if (!ground || std::abs(level->getElevation()) < std::abs(ground->getElevation()) - kTolerance) ground = level;
    }
    if (!ground) return dbgWarn("IFC: No levels in file!"), 1;
    ElementId view = findDBViewByLevel(document, DBView::FloorPlan, ground->getId());
    if (!view.isValid())
        if (const DBViewPlan* made = DBViewPlan::create(document, ground->getId(), ground->getName())) view = made->getId();
    if (view.isValid()) document.gotoDBView(view);
    return 0;
}

// One element that can't be settled must not cost the user the others.
void ImporterIFC::settle() {
    std::vector<ElementId> unsettled;
    RegenerateOptions options("ImporterIFC::endImport");
    options.unsettled = &unsettled;
    if (getDocument()->regenerate(options)) creators_->removeElements(*getDocument(), unsettled);
}

ItfGenericError ImporterIFC::endImport(bool showLevelView) {
    const CurvedCutTime cutTime(kTimeToWaste);
    ADocument& document = *getDocument();
    settle();
    wallJoins_->apply(*this);
    creators_->leaveRoomsToWalls(document);
    const Err err = showLevelView ? showGroundFloor() : 0;
    documentLevels_->removeUnused(document);
    settle();
    creators_->warnOfCutAwayElements(document);
    if (postsWarnings_) postWarnings();
    return err ? kImportFailed : ItfGenericError::Success;
}
