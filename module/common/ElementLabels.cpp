#include "module/common/ElementLabels.h"

#include "host/document/interop/Exporter.h"
#include "host/document/model/Element.h"
#include "host/elements/components/Family.h"
#include "host/elements/components/FamilyInstance.h"
#include "host/elements/components/ImportMemory.h"

static IFCLabel numbered(const AString& name, int number) {
    return number < 0 ? name : AString::format("%s:%d", name, number);
}

IFCLabel createElementNameLabel(const Exporter& exporter, int number) {
    return numbered(exporter.getElementName(), number);
}
IFCLabel createTypeNameLabel(const Exporter& exporter, int number) {
    return numbered(exporter.familyAndTypeName, number);
}

IFCLabel createElementIdLabel(const Element* element) {
    return element ? AString::format("%d", element->getId().asInt()) : AString("NULL");
}

AString getFamilyAndTypeName(const ElementType& type) {
    const Family* const shownFamily = getShownFamily(&type);
    const AString family = shownFamily ? getNameInFile(*shownFamily) : type.getFamilyName(), name = getNameInFile(type);
    if (family.empty() || name.empty() || family == name) return name.empty() ? family : name;
    return AString::format("%s:%s", family, name);
}

const AString& getReferenceName(const Exporter& exporter) { return exporter.familyAndTypeName; }
