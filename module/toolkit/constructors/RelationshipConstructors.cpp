#include "module/toolkit/EntityConstructors.h"

IFCAnyHandle IFCFileOwner::createRelVoidsElement(IFC_ROOT_PARAMETERS, const IFCAnyHandle& relatingBuildingElement,
                                                 const IFCAnyHandle& relatedOpeningElement) {
    return create("IfcRelVoidsElement", {{"RelatingBuildingElement", relatingBuildingElement},
                                         {"RelatedOpeningElement", relatedOpeningElement},
                                         IFC_ROOT_ATTRIBUTES});
}
