#include "app/exporter/ElementNames.h"

#include <algorithm>

#include "ExporterIFCUtils.h"
#include "IFCKeptParameters.h"
#include "host/document/model/ADocument.h"
#include "host/document/model/Parameters.h"
#include "host/elements/components/FamilyInstance.h"
#include "host/elements/components/ImportMemory.h"

AString getText(const Element& element, ElementId parameter) {
    const auto value = element.getParameterValue(parameter);
    return value && value->isString() ? value->asString() : AString();
}

AString getText(const Element& element, const AString& name) { return ExporterIFCUtils::getTextOutsideSets(&element, name); }

static std::optional<ParameterValue> findValue(const Element& element, const AString& caption, ParamStorageType type) {
    for (const ElementId id : element.listParamsWithValue()) {
        const ParamDef* const def = getParamDef(*element.getDocument(), id);
        if (!def || !def->propertySet.empty() || def->caption.compareNoCase(caption)) continue;
        if (const auto value = element.getParameterValue(id); value && value->getStorageType() == type) return value;
    }
    return {};
}

std::optional<double> getNumber(const Element& element, const AString& caption) {
    const auto value = findValue(element, caption, ParamStorageType::Double);
    return value ? std::optional(value->asDouble()) : std::nullopt;
}

std::optional<bool> getYesNo(const Element& element, const AString& caption) {
    const auto value = findValue(element, caption, ParamStorageType::Integer);
    return value && value->asInteger() != kUnknownYesNo ? std::optional(value->asInteger() != 0) : std::nullopt;
}

static AString getFamilyAndType(const Element& element) {
    const auto* const type = element.getDocument()->getElementAs<ElementType>(element.getTypeId());
    return type ? ExporterIFCUtils::getFamilyAndTypeName(type) : AString();
}

bool isImported(const Element& element) { return !getText(element, IFC_GUID).empty(); }

AString getOwnName(const Element& element) {
    const bool isComponent = dynamic_cast<const FamilyInstance*>(&element) != nullptr;
    return isComponent && isImported(element) ? element.Element::getName() : ExporterIFCUtils::getNameInFile(&element);
}

IFCLabel getElementName(const Element& element) {
    const AString chosen = getText(element, IFCKept::NameOverride);
    if (!chosen.empty()) return chosen;
    if (isImported(element) || !element.getName().empty()) return IFCLabel::unlessEmpty(getOwnName(element));
    const AString type = getFamilyAndType(element);
    return type.empty() ? IFCLabel() : IFCLabel(AString::format("%s:%d", type, element.getId().asInt()));
}

// They go out as that, then.
static bool areCommentsAProperty(const Element& element) {
    const ParameterValue comments(ALL_MODEL_INSTANCE_COMMENTS);
    return std::ranges::any_of(element.listParamsWithValue(), [&](ElementId id) { return element.getParameterValue(id) == comments; });
}

IFCLabel getElementDescription(const Element& element) {
    const AString chosen = getText(element, IFCKept::Description);
    if (!chosen.empty()) return chosen;
    const auto comments = element.getParameterValue(ALL_MODEL_INSTANCE_COMMENTS);
    return comments && comments->isString() && !areCommentsAProperty(element) ? IFCLabel::unlessEmpty(comments->asString()) : IFCLabel();
}

IFCLabel getObjectType(const Element& element) {
    return ExporterIFCUtils::getObjectTypeOverride(&element, IFCLabel::unlessEmpty(getFamilyAndType(element)));
}

IFCLabel getTag(const Element& element) {
    const AString chosen = getText(element, IFCKept::Tag);
    return chosen.empty() || isIdOfAnother(element, chosen) ? AString::format("%d", element.getId().asInt()) : chosen;
}

AString findPlaceInFile(const Element& element) {
    // What can't be without a level, as a wall, got one that an import made up.
    const Element* const level = element.getDocument()->getElement(element.findLevelId());
    return level && getText(*level, IFCKept::Container).empty() ? AString() : getText(element, IFCKept::Container);
}
