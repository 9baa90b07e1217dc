// Creates GlobalIds for external exporters.
#include "ExporterIFCUtils.h"
#include "host/base/Diagnostics.h"
#include "module/common/GlobalId.h"
#include "module/toolkit/PublicCall.h"

AString ExporterIFCUtils::createGUID() { return generateIFCGuid(); }

AString ExporterIFCUtils::createGUID(const IFCAnyHandle& owner, const AString& purpose) {
    return generateIFCGuid(AString::format("%s %s", owner.getString("GlobalId"), purpose));
}

AString ExporterIFCUtils::createGUID(const Element* element) {
    requireArgument(element, "element");
    return getIFCGUID(*element);
}

AString ExporterIFCUtils::createAlternateGUID(const Element* element) {
    requireArgument(element, "pElement");
    return getAlternateIFCGUID(*element);
}

AString ExporterIFCUtils::createParameterSetGUID(const Element* element, int setNumber) {
    requireArgument(element, "pElement");
    return getParameterSetGUID(*element, static_cast<std::uint16_t>(setNumber));
}

AString ExporterIFCUtils::createProjectLevelGUID(const ADocument* document, IFCProjectLevelGUIDType::Enum type) {
    requireArgument(document, "document");
    constexpr ElementId kIds[] = {kProjectElementId, kBuildingElementId, kSiteElementId};
    const bool isKnown = type >= 0 && type < static_cast<int>(std::size(kIds));
    if (!isKnown) dbgWarn("Wrong GUIDType!");
    return getIFCGUID(*document, isKnown ? kIds[type] : kNoElement);
}
