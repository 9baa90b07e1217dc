// Collects the IFC objects that one element is exported as, and relates them to their storey.
//
//   IFCAPIProductWrapper wrapper(&session, true);
//   wrapper.addElement(wall, setter->getLevelInfo(), &measures, true);
//   for (const IFCAnyHandle& object : wrapper.getAllObjects()) writeProperties(object);
//
// Wrappers can be nested: when the wrapper of a part is destroyed, the parent gets its objects. The outermost one
// counts all objects for the journal.
#pragma once

#include "IFCExportBodyParams.h"
#include "IFCLabel.h"
#include "IFCLevelInfo.h"
#include "QuorbinApi.h"
#include "host/base/OwnerReturn.h"

class ExporterIFC;
class ExportSession;
class IFCAPIPlacementSetter;

class QUORBIN_API IFCProductWrapper {
public:
    IFCProductWrapper(ExportSession& session, bool relateToLevels)
        : session_(session), relateToLevels_(relateToLevels) {}
    explicit IFCProductWrapper(IFCProductWrapper& parent) : IFCProductWrapper(parent, parent.relateToLevels_) {}
    IFCProductWrapper(IFCProductWrapper& parent, bool relateToLevels)
        : session_(parent.session_), parent_(&parent), relateToLevels_(relateToLevels) {}
    virtual ~IFCProductWrapper();
    IFCProductWrapper(const IFCProductWrapper&) = delete;
    IFCProductWrapper& operator=(const IFCProductWrapper&) = delete;

    // Adds the element and its measures, unless the handle is empty. Also assigns the element to the storey, which may
    // be null, if both `relateToStorey` and the wrapper's `relateToLevels` are true. Openings aren't assigned to
    // storeys.
    void addElement(const IFCAnyHandle& element, IFCLevelInfo* storey, const IFCExportBodyParams* measures,
                    bool relateToStorey);
    void addAnnotation(const IFCAnyHandle& annotation, IFCLevelInfo* storey, bool relateToStorey);
    // Adds a part of the storey, such as a room.
    void addProduct(const IFCAnyHandle& product, IFCLevelInfo* storey, const IFCExportBodyParams* measures,
                    bool relateToStorey);
    // Adds an object that belongs to no storey, such as a site or a group.
    void addSiteProduct(const IFCAnyHandle& object) {
        if (object.hasValue()) products_.insert(object);
    }

    // The materials of the element's finish layers, which the property set of a covering lists.
    void addFinishMaterial(const IFCLabel& material) { finishMaterials_.push_back(material); }
    const Arr<IFCLabel>& getFinishMaterials() const { return finishMaterials_; }
    void clearFinishMaterials() { finishMaterials_.clear(); }

    // Elements include annotations. Products are all other objects, such as rooms, sites and groups.
    const crs::Set<IFCAnyHandle>& getElements() const { return elements_; }
    const crs::Set<IFCAnyHandle>& getProducts() const { return products_; }
    crs::Set<IFCAnyHandle> getAllObjects() const;
    IFCAnyHandle getAnElement() const { return elements_.empty() ? IFCAnyHandle() : *elements_.begin(); }
    int getNumObjects() const { return static_cast<int>(elements_.size() + products_.size()); }
    // The measures that were added with the element, or null. Valid as long as the wrapper.
    const IFCExportBodyParams* getParamsForElement(const IFCAnyHandle& element) const;

    ExportSession& getSession() const { return session_; }
    bool relatesToLevels() const { return relateToLevels_; }

private:
    void keepMeasures(const IFCAnyHandle& handle, const IFCExportBodyParams* measures);

    ExportSession& session_;
    IFCProductWrapper* const parent_ = nullptr;
    const bool relateToLevels_;
    crs::Set<IFCAnyHandle> elements_, products_;
    crs::Map<IFCAnyHandle, IFCExportBodyParams> measures_;
    Arr<IFCLabel> finishMaterials_;
};

// The form of IFCProductWrapper for external exporters.
class QUORBIN_API IFCAPIProductWrapper final : public IFCProductWrapper {
public:
    using IFCProductWrapper::IFCProductWrapper;
    // These throw an ArgumentNullException if the pointer is null.
    IFCAPIProductWrapper(ExporterIFC* exporterIFC, bool relateToLevels);
    explicit IFCAPIProductWrapper(IFCAPIProductWrapper* parent);
    IFCAPIProductWrapper(IFCAPIProductWrapper* parent, bool relateToLevels);
    static OwnerReturn<IFCAPIProductWrapper> create(ExporterIFC* exporterIFC, bool relateToLevels);
    static OwnerReturn<IFCAPIProductWrapper> create(IFCAPIProductWrapper* parent);
    static OwnerReturn<IFCAPIProductWrapper> create(IFCAPIProductWrapper* parent, bool relateToLevels);

    void addElementForAPI(const IFCAnyHandle& element, const IFCAPIPlacementSetter& setter,
                          const IFCExportBodyParams* measures, bool relateToStorey);
    void addElementForAPI(const IFCAnyHandle& element, IFCLevelInfo* storey, const IFCExportBodyParams* measures,
                          bool relateToStorey);
    void addAnnotationForAPI(const IFCAnyHandle& annotation, IFCLevelInfo* storey, bool relateToStorey);
    // Throws an ArgumentNullException if the storey is null.
    void addProduct(const IFCAnyHandle& product, IFCLevelInfo* storey, const IFCExportBodyParams* measures,
                    bool relateToStorey);
    void addSite(const IFCAnyHandle& site) { addSiteProduct(site); }
    // Adds a group, zone or system, so that property sets can be written for it.
    void addObject(const IFCAnyHandle& object) { addSiteProduct(object); }
    void addFinishMaterialForAPI(const IFCAnyHandle& material);
    void clearFinishMaterialsForAPI() { clearFinishMaterials(); }

    SetReturn<IFCAnyHandle> getAllObjectsForAPI() const { return getAllObjects(); }
    SetReturn<IFCAnyHandle> getProductsForAPI() const { return getProducts(); }
    SetReturn<IFCAnyHandle> getElementsForAPI() const { return getElements(); }
    IFCAnyHandle getAnElementForAPI() const { return getAnElement(); }
    int getNumObjectsForAPI() const { return getNumObjects(); }
    IFCExportBodyParams* getParamsForElementForAPI(const IFCAnyHandle& element) const {
        return const_cast<IFCExportBodyParams*>(getParamsForElement(element));
    }
};
