#include "app/exporter/ElementParameters.h"

#include "ExporterIFCUtils.h"
#include "IFCKeptParameters.h"
#include "host/document/model/ADocument.h"
#include "host/document/model/Parameters.h"

AString getText(const Element& element, ElementId parameter) {
    const auto value = element.getParameterValue(parameter);
    return value ? value->asString() : AString();
}

AString getText(const Element& element, const AString& name, bool alsoSearchType) {
    const auto value = ExporterIFCUtils::getValueOutsideSets(&element, name, alsoSearchType);
    return value ? value->asString() : AString();
}

std::optional<double> getNumber(const Element& element, const AString& name) {
    const auto value = ExporterIFCUtils::getValueOutsideSets(&element, name);
    return value && value->isDouble() ? std::optional(value->asDouble()) : std::nullopt;
}

std::optional<bool> getYesNo(const Element& element, const AString& name) {
    const auto value = ExporterIFCUtils::getValueOutsideSets(&element, name);
    return value && value->isInteger() && value->asInteger() != kUnknownYesNo ? std::optional(value->asInteger() != 0)
                                                                              : std::nullopt;
}

bool isImported(const Element& element) { return !getText(element, IFC_GUID).empty(); }

AString getContainerClassInFile(const Element& element) {
    // For elements that need a level, but are in no storey of their file, the import adds one, and marks it by the
    // parameter IFCKept::Container. An element on any other level belongs to the storey of that level.
    const Element* const level = element.getDocument()->getElement(element.findLevelId());
    return level && getText(*level, IFCKept::Container).empty() ? AString() : getText(element, IFCKept::Container);
}
