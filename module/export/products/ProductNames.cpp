#include "module/export/products/ProductNames.h"

#include "IFCKeptParameters.h"
#include "host/document/interop/Exporter.h"
#include "host/document/model/BuiltInParameters.h"
#include "host/document/model/Element.h"
#include "host/elements/components/ImportMemory.h"
#include "module/common/ElementLabels.h"
#include "module/common/ElementParameters.h"
#include "module/common/GlobalId.h"

AString getOwnNameOf(const Element& element) { return getIdInFile(element).empty() ? element.getName() : element.Element::getName(); }

IFCLabel getDescriptionOf(const Element& element) {
    const ParameterValue comments(ALL_MODEL_INSTANCE_COMMENTS);
    const auto text = element.getParameterValue(ALL_MODEL_INSTANCE_COMMENTS);
    const bool hasComments = text && text->isString() && !text->asString().empty() &&
                             std::ranges::none_of(element.listParamsWithValue(), [&](ElementId id) { return element.getParameterValue(id) == comments; });
    return getDescriptionOverride(element, hasComments ? IFCLabel(text->asString()) : IFCLabel());
}

IFCLabel getTagOf(const Element& element) {
    const IFCLabel number = createElementIdLabel(&element), tag = getStringParameterOverride(element, IFCKept::Tag, number);
    return isIdOfAnother(element, tag.getString()) ? number : tag;
}

static IFCLabel getNameOf(const Exporter& exporter, const Element& element, int part) {
    if (part > 0) return createElementNameLabel(exporter, part);
    const AString own = getOwnNameOf(element);
    if (!own.empty()) return own;
    return !getIdInFile(element).empty() || exporter.familyName.empty() ? IFCLabel() : createElementNameLabel(exporter, -1);
}

ProductNames::ProductNames(const Exporter& exporter, const Element& element, int part)
    : name(getNameOverride(element, getNameOf(exporter, element, part))),
      description(getDescriptionOf(element)),
      objectType(getObjectTypeOverride(element, IFCLabel::unlessEmpty(exporter.familyName))),
      tag(getTagOf(element)) {}
