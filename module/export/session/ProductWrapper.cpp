#include "ExporterIFC.h"
#include "IFCPlacementSetter.h"
#include "IFCProductWrapper.h"
#include "module/common/NamedAttributes.h"
#include "module/export/session/ExportSession.h"
#include "module/toolkit/EntityCache.h"
#include "module/toolkit/PublicCall.h"

IFCProductWrapper::~IFCProductWrapper() {
    if (parent_) {
        parent_->products_.merge(products_);
        parent_->elements_.merge(elements_);
        parent_->measures_.merge(measures_);
        return;
    }
    for (const std::set<IFCAnyHandle>* handles : {&elements_, &products_})
        for (const IFCAnyHandle& handle : *handles)
            if (existsInModel(handle)) ++session_.entityCounts[handle.getTypeName()];    // others were rolled back
}

void IFCProductWrapper::keepMeasures(const IFCAnyHandle& handle, const IFCExportBodyParams* measures) {
    if (measures) measures_[handle].copyOutputParamsForPropertyCreation(*measures);
}

void IFCProductWrapper::addElement(const IFCAnyHandle& element, IFCLevelInfo* storey,
                                   const IFCExportBodyParams* measures, bool relateToStorey) {
    addAnnotation(element, storey, relateToStorey);
    if (element.hasValue()) keepMeasures(element, measures);
}

void IFCProductWrapper::addAnnotation(const IFCAnyHandle& annotation, IFCLevelInfo* storey, bool relateToStorey) {
    if (!annotation.hasValue()) return;
    if (relateToStorey && relateToLevels_) session_.storeys.relateElement(storey, annotation);
    elements_.insert(annotation);
}

void IFCProductWrapper::addProduct(const IFCAnyHandle& product, IFCLevelInfo* storey,
                                   const IFCExportBodyParams* measures, bool relateToStorey) {
    if (!product.hasValue()) return;
    if (relateToStorey && relateToLevels_) session_.storeys.relateProduct(storey, product);
    products_.insert(product);
    keepMeasures(product, measures);
}

std::set<IFCAnyHandle> IFCProductWrapper::getAllObjects() const {
    std::set<IFCAnyHandle> all = elements_;
    all.insert(products_.begin(), products_.end());
    return all;
}

const IFCExportBodyParams* IFCProductWrapper::getParamsForElement(const IFCAnyHandle& element) const {
    const auto known = measures_.find(element);
    return known == measures_.end() ? nullptr : &known->second;
}

// --- for external exporters ------------------------------------------------------------------------------------------

template <class T>
static T& require(T* argument, const char* name, const FunctionId& caller = std::source_location::current()) {
    requireArgument(argument, name, caller);
    return *argument;
}

IFCAPIProductWrapper::IFCAPIProductWrapper(ExporterIFC* exporterIFC, bool relateToLevels)
    : IFCProductWrapper(require(exporterIFC, "ExporterIFC").getSession(), relateToLevels) {}
IFCAPIProductWrapper::IFCAPIProductWrapper(IFCAPIProductWrapper* parent)
    : IFCProductWrapper(require(parent, "pProductWrapper")) {}
IFCAPIProductWrapper::IFCAPIProductWrapper(IFCAPIProductWrapper* parent, bool relateToLevels)
    : IFCProductWrapper(require(parent, "pProductWrapper"), relateToLevels) {}

OwnerReturn<IFCAPIProductWrapper> IFCAPIProductWrapper::create(ExporterIFC* exporterIFC, bool relateToLevels) {
    return std::make_unique<IFCAPIProductWrapper>(exporterIFC, relateToLevels);
}
OwnerReturn<IFCAPIProductWrapper> IFCAPIProductWrapper::create(IFCAPIProductWrapper* parent) {
    return std::make_unique<IFCAPIProductWrapper>(parent);
}
OwnerReturn<IFCAPIProductWrapper> IFCAPIProductWrapper::create(IFCAPIProductWrapper* parent, bool relateToLevels) {
    return std::make_unique<IFCAPIProductWrapper>(parent, relateToLevels);
}

void IFCAPIProductWrapper::addElementForAPI(const IFCAnyHandle& element, const IFCAPIPlacementSetter& setter,
                                            const IFCExportBodyParams* measures, bool relateToStorey) {
    addElement(element, setter.getLevelInfo(), measures, relateToStorey);
}

void IFCAPIProductWrapper::addElementForAPI(const IFCAnyHandle& element, IFCLevelInfo* storey,
                                            const IFCExportBodyParams* measures, bool relateToStorey) {
    addElement(element, storey, measures, relateToStorey);
}

void IFCAPIProductWrapper::addAnnotationForAPI(const IFCAnyHandle& annotation, IFCLevelInfo* storey,
                                               bool relateToStorey) {
    addAnnotation(annotation, storey, relateToStorey);
}

void IFCAPIProductWrapper::addProduct(const IFCAnyHandle& product, IFCLevelInfo* storey,
                                      const IFCExportBodyParams* measures, bool relateToStorey) {
    requireArgument(storey, "pLevelInfo");
    IFCProductWrapper::addProduct(product, storey, measures, relateToStorey);
}

void IFCAPIProductWrapper::addFinishMaterialForAPI(const IFCAnyHandle& material) {
    addFinishMaterial(getOptionalNameLabel(material));
}
