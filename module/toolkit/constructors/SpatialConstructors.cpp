#include "module/toolkit/EntityConstructors.h"

#define SPATIAL_STRUCTURE_ATTRIBUTES \
    {"LongName", longName}, {"CompositionType", getElementCompositionLiteral(compositionType)}, IFC_PRODUCT_ATTRIBUTES

IFCAnyHandle IFCFileOwner::createSite(IFC_SPATIAL_STRUCTURE_PARAMETERS, const std::vector<int>& refLatitude,
                                      const std::vector<int>& refLongitude, double refElevation,
                                      const IFCLabel& landTitleNumber, const IFCAnyHandle& siteAddress) {
    requireTransaction(isTransactionStarted());
    return createSite(globalId, ownerHistory, name, description, objectType, objectPlacement, representation, longName,
                      compositionType, refLatitude, refLongitude, IFCMeasureValue::create(refElevation),
                      landTitleNumber, siteAddress);
}

IFCAnyHandle IFCFileOwner::createSite(IFC_SPATIAL_STRUCTURE_PARAMETERS, const std::vector<int>& refLatitude,
                                      const std::vector<int>& refLongitude, const IFCMeasureValue& refElevation,
                                      const IFCLabel& landTitleNumber, const IFCAnyHandle& siteAddress) {
    return createWithoutTransaction("IfcSite", {{"RefLatitude", refLatitude},
                                                {"RefLongitude", refLongitude},
                                                {"RefElevation", refElevation},
                                                {"LandTitleNumber", landTitleNumber},
                                                {"SiteAddress", siteAddress},
                                                SPATIAL_STRUCTURE_ATTRIBUTES});
}

IFCAnyHandle IFCFileOwner::createBuilding(IFC_SPATIAL_STRUCTURE_PARAMETERS, const IFCMeasureValue& elevationOfRefHeight,
                                          const IFCMeasureValue& elevationOfTerrain,
                                          const IFCAnyHandle& buildingAddress) {
    return create("IfcBuilding", {{"ElevationOfRefHeight", elevationOfRefHeight},
                                  {"ElevationOfTerrain", elevationOfTerrain},
                                  {"BuildingAddress", buildingAddress},
                                  SPATIAL_STRUCTURE_ATTRIBUTES});
}

IFCAnyHandle IFCFileOwner::createBuildingStorey(IFC_SPATIAL_STRUCTURE_PARAMETERS, const IFCMeasureValue& elevation) {
    return create("IfcBuildingStorey", {{"Elevation", elevation}, SPATIAL_STRUCTURE_ATTRIBUTES});
}

IFCAnyHandle IFCFileOwner::createSpace(IFC_SPATIAL_STRUCTURE_PARAMETERS, bool isExterior,
                                       const IFCMeasureValue& elevationWithFlooring) {
    return create("IfcSpace", {{"InteriorOrExteriorSpace", getInternalOrExternalLiteral(isExterior)},
                               {"ElevationWithFlooring", elevationWithFlooring},
                               SPATIAL_STRUCTURE_ATTRIBUTES});
}

void IFCFileOwner::createSpatialStructureElement(const IFCAnyHandle& entity, IFC_SPATIAL_STRUCTURE_PARAMETERS) {
    setAttributes(entity, {SPATIAL_STRUCTURE_ATTRIBUTES});
}
