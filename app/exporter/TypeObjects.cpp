#include "app/exporter/TypeObjects.h"

#include "ExporterIFCUtils.h"
#include "IFCAnyHandleOwner.h"
#include "IFCLabel.h"
#include "host/base/DiagnosticListener.h"
#include "host/document/model/ADocument.h"
#include "host/elements/components/FamilyInstance.h"

namespace {

constexpr struct { IFCEntityType type; const char* product; } kKinds[] = {
    {IFCEntityType::IfcEnergyConversionDeviceType,     "IfcEnergyConversionDevice"},
    {IFCEntityType::IfcFlowControllerType,             "IfcFlowController"},
    {IFCEntityType::IfcFlowFittingType,                "IfcFlowFitting"},
    {IFCEntityType::IfcFlowMovingDeviceType,           "IfcFlowMovingDevice"},
    {IFCEntityType::IfcFlowSegmentType,                "IfcFlowSegment"},
    {IFCEntityType::IfcFlowStorageDeviceType,          "IfcFlowStorageDevice"},
    {IFCEntityType::IfcFlowTerminalType,               "IfcFlowTerminal"},
    {IFCEntityType::IfcFlowTreatmentDeviceType,        "IfcFlowTreatmentDevice"},
    {IFCEntityType::IfcDistributionControlElementType, "IfcDistributionControlElement"},
    {IFCEntityType::IfcFurnishingElementType,          "IfcFurnishingElement"},
};

const char* getClassOf(const IFCAnyHandle& type) {
    for (const auto& [kind, product] : kKinds)
        if (type.isType(kind)) return product;
    return "";
}

bool isInPlace(const Element& element) {
    const auto* const instance = dynamic_cast<const FamilyInstance*>(&element);
    const FamilySymbol* const symbol = instance ? instance->getComputedSymbol() : nullptr;
    return symbol && symbol->getSymbolFamily() && symbol->getSymbolFamily()->isInPlace();
}

AString getNameOfType(const IFCAnyHandle& product) {
    if (product.isType(IFCEntityType::IfcDoor)) return "IfcDoorStyle";
    if (product.isType(IFCEntityType::IfcWindow)) return "IfcWindowStyle";
    if (product.isType(IFCEntityType::IfcWall)) return "IfcWallType";
    return product.getTypeName() + AString("Type");
}

// What types of that class must say.
void setMandatory(const IFCAnyHandle& type, const IFCAnyHandle& product) {
    const DiagnosticRecorder quiet;
    const bool isStyle = type.isTypeOf("IfcDoorStyle") || type.isTypeOf("IfcWindowStyle");
    const char* const kind = isStyle ? "OperationType" : type.isTypeOf("IfcFurnitureType") ? "AssemblyPlace" : "PredefinedType";
    try {
        if (isStyle) {
            type.setEnum("ConstructionType", "NOTDEFINED");
            type.set("ParameterTakesPrecedence", EDMBoolean(false));
            type.set("Sizeable", EDMBoolean(false));
        }
        type.setEnum(kind, "NOTDEFINED");
        if (type.isTypeOf("IfcWallType") && product.isTypeOf("IfcWallStandardCase")) type.setEnum(kind, "STANDARD");
    } catch (const std::exception&) {
        // It has no such attribute.
    }
}

}  // namespace

IFCAnyHandle tryToCreate(IFCFileOwner& file, const AString& name) {
    const DiagnosticRecorder quiet;
    try {
        return file.createInstance(name);
    } catch (const std::exception&) {
        return {};
    }
}

AString findClassOfKind(IFCFileOwner& file, const AString& kind) {
    const IFCAnyHandleOwner type(tryToCreate(file, kind + AString("Type")));
    return type.ptr().hasValue() ? AString(getClassOf(type.ptr())) : AString();
}

void TypeObjects::add(const Element& element, const IFCAnyHandle& product) {
    const Element* const type = element.getDocument()->getElement(element.getTypeId());
    if (!type || !product.isType(IFCEntityType::IfcElement)) return;
    IFCAnyHandle& object = types_[{type->getId().asInt(), product.getTypeName()}];
    if (!object.hasValue()) object = create(element, product, *type);
    if (object.hasValue()) session_.addTypeRelation(object, product);
}

IFCAnyHandle TypeObjects::create(const Element& element, const IFCAnyHandle& product, const Element& type) {
    IFCFileOwner& file = session_.getFileOwner();
    const AString kind = ExporterIFCUtils::getIFCClassName(&element, session_);
    const AString ofKind = kind.empty() ? AString() : findClassOfKind(file, kind);
    const bool saysMore = !ofKind.empty() && product.isTypeOf(ofKind);
    if (!saysMore && isInPlace(element)) return {};    // it is the only one, and its type has no name of its own
    const IFCAnyHandle object = tryToCreate(file, saysMore ? kind + AString("Type") : getNameOfType(product));
    if (!object.hasValue()) return {};
    object.set("GlobalId", ExporterIFC::getIFCGUIDAsLabel(element.getDocument(), &type));
    object.set("OwnerHistory", session_.getOwnerHistoryHndForAPI());
    object.set("Name", IFCLabel(type.getName().empty() ? AString::format("%d", type.getId().asInt()) : type.getName()));
    setMandatory(object, product);
    return object;
}
