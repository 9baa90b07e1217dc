#include "module/toolkit/EntityConstructors.h"

#define TAGGED_ELEMENT(Entity)                                                             \
    IFCAnyHandle IFCFileOwner::create##Entity(IFC_PRODUCT_PARAMETERS, const IFCLabel& tag) { \
        return create("Ifc" #Entity, {{"Tag", tag}, IFC_PRODUCT_ATTRIBUTES});                \
    }
TAGGED_ELEMENT(Beam)
TAGGED_ELEMENT(Column)
TAGGED_ELEMENT(Member)
TAGGED_ELEMENT(Plate)
TAGGED_ELEMENT(FurnishingElement)

IFCAnyHandle IFCFileOwner::createDoor(IFC_PRODUCT_PARAMETERS, const IFCLabel& tag, const IFCMeasureValue& overallHeight,
                                      const IFCMeasureValue& overallWidth) {
    return create("IfcDoor", {{"OverallHeight", overallHeight},
                              {"OverallWidth", overallWidth},
                              {"Tag", tag},
                              IFC_PRODUCT_ATTRIBUTES});
}
