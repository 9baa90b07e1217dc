// The import session: the filter through which the host reads an IFC file into a document.
//
//   ImporterIFC importer(fileType, &document);
//   importer.beginImport(path, …);     // opens the file
//   importer.import(…);                // walks it, and creates the elements
//   importer.endImport();              // tells the user what is missing, and shows a level
//
// Every reader of the import gets the session. It holds what they share: the open file, its scales, what is going to be
// created, and what the user will be told. How a product travels through is told in module/import/products/ProductImport.h.
#pragma once

#include <memory>

#include "IFCFileOwner.h"
#include "IFCWarningAString.h"
#include "QuorbinApi.h"
#include "host/base/ElementId.h"
#include "host/base/Set.h"
#include "host/document/interop/ItfFilter.h"

class ElementCreatorSet;
class IFCMaterialTableInterface;
class IFCWallJoinHints;
class ImportInfoIFC;
class ReadingGuard;
struct KnownCategories;
class StructuralShapes;
class TemporaryLevels;

class QUORBIN_API ImporterIFC : public ItfImporter {
public:
    explicit ImporterIFC(InterfaceFileType fileType = {}, ADocument* document = nullptr);
    ~ImporterIFC() override;

    // Needs the path alone. With the post mode 1 the warnings become failures of the document when the import ends.
    ItfGenericError beginImport(const AString& path, const AString& name, Trf& placement, bool, bool, const AUnits& units,
                                double, ImportReturnData* result, int postMode, AString*) override;
    // Success also for a file without any building, of which the user is told.
    ItfGenericError import(ImportReturnData* result, Arr<EntityInfo>* entities) override;
    ItfGenericError endImport(bool showLevelView) override;
    ItfGenericError endImport() override { return endImport(true); }

    // --- the file ----------------------------------------------------------------------------------------------
    IFCFileOwner& getFileOwner() { return fileOwner_; }
    const IFCFileOwner& getFileOwner() const { return fileOwner_; }
    const AString& getFileName() const { return fileName_; }
    double getLengthScale() const { return getImportExportInfo()->getLinearScale(); }    // feet per unit of the file
    void setLengthScale(double scale) { getImportExportInfo()->setLinearScale(scale); }
    double getAngleScale() const { return angleScale_; }                                 // radians per unit of the file
    void setAngleScale(double scale) { angleScale_ = scale; }
    // Files in millimetres mostly have areas in square metres.
    double getAreaScale() const { return areaScale_; }                                   // square feet per unit of the file
    void setAreaScale(double scale) { areaScale_ = scale; }
    double getVolumeScale() const { return volumeScale_; }                               // cubic feet per unit of the file
    void setVolumeScale(double scale) { volumeScale_ = scale; }
    // The openings of each building element, by its number in the file.
    using VoidedElements = crs::multimap<int, IFCAnyHandle>;
    const VoidedElements& getVoidedElemMap() const { return voidedElements_; }

    // --- what came of it, after the import ---------------------------------------------------------------------
    // -1 for what was left out, and for parts that belong to another product's element.
    ElementId getElementIdFor(const IFCAnyHandle& product) const;
    // From the document, which begins at the site, to the coordinates of the file. Both in feet.
    Trf getTrfToFile() const;

    // --- what readers share ------------------------------------------------------------------------------------
    ItfImportInfo* getImportInfo() const override;
    ImportInfoIFC& getImportInfoIFC() const { return *info_; }    // the placements around what is read, and its styles
    ElementCreatorSet& getElemCreatorSet() const { return *creators_; }
    IFCMaterialTableInterface& getIFCMaterialTableInterface() const { return *materials_; }
    IFCWallJoinHints& getWallJoinHints() const { return *wallJoins_; }
    StructuralShapes& getStructuralShapes() const { return *structuralShapes_; }
    ReadingGuard& getReadingGuard() const { return *guard_; }     // ends circles; see ReadingGuard.h
    KnownCategories& getKnownCategories() const { return *categories_; }
    // Of families in the document, those of this import too. With each, the last number that was tried to make others of it.
    using FamilyNames = crs::Map<AString, int, AStringLessNoCase>;
    FamilyNames& getFamilyNamesForWrite() { return familyNames_; }
    // Where axes, plans and boundaries of a category go; made when first asked for. See CategoryChoice.h.
    ElementId getOrSetSubcategoryId(ElementId category, int purpose);
    ElementId getOpeningCatId() const { return openingCategory_; }
    // True the first time only.
    bool startProduct(const IFCAnyHandle& product) { return products_.insert(product).second; }
    bool wasProductStarted(const IFCAnyHandle& product) const { return products_.contains(product); }
    void giveProductBack(const IFCAnyHandle& product) { products_.erase(product); }    // it may be tried again

    // --- what the user will be told ----------------------------------------------------------------------------
    using Warnings = crs::Set<IFCWarningAString>;
    const Warnings& getGenericUserWarnings() const { return userWarnings_; }
    const Warnings& getGenericZolviWarnings() const { return hostWarnings_; }
    void addUserWarning(const AString& text) { userWarnings_.insert(text); }
    // A hundred walls with one problem give one warning: the suffix, " #45", goes to the end of the text that begins with
    // the prefix.
    void addOrAppendUserWarning(const AString& prefix, const AString& suffix);
    void addOrAppendZolviWarning(const AString& prefix, const AString& suffix);
    // The suffix of nearly all of them.
    void addNumberToUserWarning(const AString& prefix, int stepId) { addOrAppendUserWarning(prefix, AString::format(" #%d", stepId)); }
    // The same for a text whose first characters are the prefix.
    void addOrMergeUserWarning(const AString& text, int prefixLength);
    // Leaves it at the first text with that beginning, unless forced.
    void addDeferredIFCWarning(const AString& text, int prefixLength, bool force);
    // One warning for all equal problems that aren't worth telling apart. The text has a %d for how many there are.
    void countUserWarning(const AString& text);
    // Gives one warning for each kind of entity that the import leaves out, with the number of each of them. Nothing, for a
    // missing one.
    void warnNotImported(const IFCAnyHandle& entity);
    void warnNotShown(const IFCAnyHandle& style);    // likewise, by its name
    const crs::Set<IFCAnyHandle>& getLeftOut() const { return leftOut_; }
    // Whether one of the first two was called since the last reset.
    bool getWarningFlag() const { return warningFlag_; }
    void resetWarningFlag() { warningFlag_ = false; }

private:
    void addOrAppendWarningCommon(Warnings& warnings, const AString& prefix, const AString& suffix);
    void postWarnings();
    void readVoidedElements();
    Err createElements();
    void settle();
    Err showGroundFloor();

    IFCFileOwner fileOwner_;
    AString fileName_;
    double angleScale_ = 1, areaScale_ = 1, volumeScale_ = 1;
    VoidedElements voidedElements_;

    const std::unique_ptr<ImportInfoIFC> info_;
    const std::unique_ptr<IFCMaterialTableInterface> materials_;
    const std::unique_ptr<IFCWallJoinHints> wallJoins_;
    const std::unique_ptr<StructuralShapes> structuralShapes_;
    const std::unique_ptr<ReadingGuard> guard_;
    const std::unique_ptr<KnownCategories> categories_;
    const std::unique_ptr<ElementCreatorSet> creators_;
    FamilyNames familyNames_;
    ElementId openingCategory_;
    crs::Map<std::pair<ElementId, int>, ElementId> subcategories_;
    crs::Set<IFCAnyHandle> products_, leftOut_;

    Warnings userWarnings_, hostWarnings_;
    crs::Map<AString, int> counts_;    // of countUserWarning
    bool warningFlag_ = false, postsWarnings_ = true;
    const std::unique_ptr<TemporaryLevels> documentLevels_;
};
