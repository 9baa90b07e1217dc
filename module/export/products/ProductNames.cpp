#include "module/export/products/ProductNames.h"

#include "host/document/interop/Exporter.h"
#include "host/document/model/BuiltInParameters.h"
#include "host/document/model/Element.h"
#include "module/common/ElementLabels.h"
#include "module/common/ElementParameters.h"

static IFCLabel getOwnName(const Exporter& exporter, const Element& element, int part) {
    if (part > 0) return createElementNameLabel(exporter, part);
    const auto id = element.getParameterValue(IFC_GUID);
    const bool isImported = id && id->isString() && !id->asString().empty();
    if (!element.getName().empty()) return element.getName();
    return isImported || exporter.familyName.empty() ? IFCLabel() : createElementNameLabel(exporter, -1);
}

ProductNames::ProductNames(const Exporter& exporter, const Element& element, int part)
    : name(getNameOverride(element, getOwnName(exporter, element, part))),
      description(getDescriptionOverride(element, {})),
      objectType(getObjectTypeOverride(element, exporter.familyName.empty() ? IFCLabel() : IFCLabel(exporter.familyName))),
      tag(createElementIdLabel(&element)) {}
