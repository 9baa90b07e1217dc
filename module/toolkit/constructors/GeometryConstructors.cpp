#include "module/toolkit/EntityConstructors.h"

IFCAnyHandle IFCFileOwner::createPolyline(const Arr<IFCAnyHandle>& points) {
    return createFreely("IfcPolyline", {{"Points", points}});
}
