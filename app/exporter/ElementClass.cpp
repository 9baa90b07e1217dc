#include "app/exporter/ElementClass.h"

#include <algorithm>

#include "ExporterIFCUtils.h"
#include "IFCAnyHandleOwner.h"
#include "app/exporter/ElementNames.h"
#include "app/exporter/TypeObjects.h"
#include "host/base/DiagnosticListener.h"

namespace {

// Attributes that say of what kind a product is, and what to write when nobody knows. Those without a last resort may be left out.
constexpr struct KindRow { IFCEntityType entity; const char* attribute; const char* otherwise; } kKinds[] = {
    {IFCEntityType::IfcRoof,                 "ShapeType",       "NOTDEFINED"},
    {IFCEntityType::IfcStair,                "ShapeType",       "NOTDEFINED"},
    {IFCEntityType::IfcRamp,                 "ShapeType",       "NOTDEFINED"},
    {IFCEntityType::IfcFooting,              "PredefinedType",  "NOTDEFINED"},
    {IFCEntityType::IfcPile,                 "PredefinedType",  "NOTDEFINED"},
    {IFCEntityType::IfcElementAssembly,      "PredefinedType",  "NOTDEFINED"},
    {IFCEntityType::IfcSlab,                 "PredefinedType",  nullptr},
    {IFCEntityType::IfcCovering,             "PredefinedType",  nullptr},
    {IFCEntityType::IfcRailing,              "PredefinedType",  nullptr},
    {IFCEntityType::IfcTransportElement,     "OperationType",   nullptr},
    {IFCEntityType::IfcProxy,                "ProxyType",       "PRODUCT"},
    {IFCEntityType::IfcBuildingElementProxy, "CompositionType", "ELEMENT"},
};

// Reinforcement, structural actions and the like need measures that the document doesn't have.
constexpr IFCEntityType kNeedMore[] = {
    IFCEntityType::IfcReinforcingElement, IFCEntityType::IfcStructuralItem, IFCEntityType::IfcStructuralActivity,
    IFCEntityType::IfcPort,               IFCEntityType::IfcGrid,           IFCEntityType::IfcSpatialStructureElement,
    IFCEntityType::IfcAnnotation,         IFCEntityType::IfcFeatureElement, IFCEntityType::IfcVirtualElement,
};

// A literal that the schema doesn't have leaves the attribute alone.
bool trySetEnum(const IFCAnyHandle& entity, const char* attribute, const AString& literal) {
    const DiagnosticRecorder quiet;
    try {
        entity.setEnum(attribute, literal);
        return !entity.getEnum(attribute).empty();
    } catch (const std::exception&) {
        return false;
    }
}

void setKind(const IFCAnyHandle& product, const AString& predefinedType) {
    const auto row = std::ranges::find_if(kKinds, [&](const KindRow& r) { return product.isType(r.entity); });
    if (row == std::end(kKinds)) return;
    const bool isGiven = !predefinedType.empty() && row->entity != IFCEntityType::IfcBuildingElementProxy;
    if (!(isGiven && trySetEnum(product, row->attribute, predefinedType.toUpper())) && row->otherwise) product.setEnum(row->attribute, row->otherwise);
}

}  // namespace

ElementClass findElementClass(const Element& element, const ExporterIFC& session) {
    ElementClass kind{getText(element, "IFCExportAs"), getText(element, "IFCExportType")};
    if (kind.name.empty()) kind = {ExporterIFCUtils::getIFCClassName(&element, session), ExporterIFCUtils::getIFCType(&element, session)};
    if (kind.name.empty() || kind.name.compareNoCase("Default") == 0) kind.name = "IfcBuildingElementProxy";
    return kind;
}

IFCAnyHandle createProduct(ExporterIFC& session, const ElementClass& kind, const ProductAttributes& attributes) {
    IFCFileOwner& file = session.getFileOwner();
    IFCAnyHandle product = tryToCreate(file, kind.name);
    if (!product.hasValue()) product = tryToCreate(file, findClassOfKind(file, kind.name));
    IFCLabel objectType = attributes.objectType, name = attributes.name;
    if (!product.hasValue() || !product.isType(IFCEntityType::IfcProduct) || std::ranges::any_of(kNeedMore, [&](IFCEntityType type) { return product.isType(type); })) {
        const IFCAnyHandleOwner unwanted(product);
        product = file.createInstance("IfcBuildingElementProxy");
        objectType = IFCLabel(kind.name);
    }
    if (product.isType(IFCEntityType::IfcBuildingElementProxy) && !name.hasValue()) name = objectType.hasValue() ? objectType : attributes.tag;
    file.createBuildingElementComponent(product, attributes.globalId, session.getOwnerHistoryHndForAPI(), name, attributes.description, objectType,
                                        attributes.placement, attributes.representation, attributes.tag);
    setKind(product, kind.predefinedType);
    return product;
}
