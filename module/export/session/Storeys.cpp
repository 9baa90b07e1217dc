#include "module/export/session/Storeys.h"

#include <algorithm>
#include <cmath>

#include "module/toolkit/IFCInverseManager.h"

OwnerReturn<IFCLevelInfo> IFCLevelInfo::create(const IFCAnyHandle& storey, const IFCAnyHandle& placement, double height,
                                               double elevation, double scale, bool isBuildingStorey) {
    auto info = std::make_unique<IFCLevelInfo>();
    info->storey = storey;
    info->placement = placement;
    info->height = height;
    info->elevation = elevation;
    info->scale = scale;
    info->isBuildingStorey = isBuildingStorey;
    return info;
}

void Storeys::add(ElementId level, const IFCLevelInfo& storey) {
    levelsByElevation_.clear();
    IFCLevelInfo& added = storeysByLevel_[level] = storey;
    added.relatedProducts.clear();
    added.relatedElements.clear();
}

void Storeys::remove(ElementId level) {
    levelsByElevation_.clear();
    storeysByLevel_.erase(level);
}

void Storeys::clear() {
    levelsByElevation_.clear();
    storeysByLevel_.clear();
    productsWithoutStorey.clear();
    elementsWithoutStorey.clear();
}

IFCLevelInfo* Storeys::find(ElementId level) {
    const auto storey = storeysByLevel_.find(level);
    return storey == storeysByLevel_.end() ? nullptr : &storey->second;
}

IFCLevelInfo* Storeys::findForWrite(ElementId level) {
    levelsByElevation_.clear();
    return find(level);
}

const std::map<double, ElementId>& Storeys::getLevelsByElevation(ElementId building) const {
    if (levelsByElevation_.empty())
        for (const auto& [level, storey] : storeysByLevel_)
            levelsByElevation_[storey.building].try_emplace(storey.elevation, level);
    return levelsByElevation_[building];
}

static bool isPartOfAssembly(const IFCAnyHandle& object) {
    std::set<IFCAnyHandle> assemblies;
    getIFCInverseManager().getInverse(object, "Decomposes", assemblies);
    return !assemblies.empty();
}

static bool hasElementsOutsideAssemblies(const IFCLevelInfo& storey) {
    return !std::ranges::all_of(storey.relatedProducts, isPartOfAssembly) ||
           !std::ranges::all_of(storey.relatedElements, isPartOfAssembly);
}

int Storeys::getNumBuildingStoreys() const {
    std::vector<double> elevations;
    for (const auto& [level, storey] : storeysByLevel_)
        if (hasElementsOutsideAssemblies(storey)) elevations.push_back(storey.elevation);
    std::ranges::sort(elevations);
    const auto repeated = std::ranges::unique(elevations, [](double a, double b) { return std::abs(a - b) < 1e-9; });
    return static_cast<int>(elevations.size() - repeated.size());
}

void Storeys::relateProduct(IFCLevelInfo* storey, const IFCAnyHandle& product) {
    (storey ? storey->relatedProducts : productsWithoutStorey).insert(product);
}

void Storeys::relateElement(IFCLevelInfo* storey, const IFCAnyHandle& element) {
    if (element.isType(IFCEntityType::IfcFeatureElementSubtraction)) return;
    (storey ? storey->relatedElements : elementsWithoutStorey).insert(element);
}
