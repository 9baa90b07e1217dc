#include "app/exporter/TypeObjects.h"

#include <algorithm>

#include "ExporterIFCUtils.h"
#include "IFCAggregate.h"
#include "IFCKeptParameters.h"
#include "app/exporter/ElementClass.h"
#include "app/exporter/ElementParameters.h"
#include "app/exporter/ParameterSets.h"
#include "host/document/model/ADocument.h"
#include "host/document/model/BuiltInParameters.h"
#include "host/elements/components/FamilyInstance.h"
#include "host/elements/components/FamilyParams.h"
#include "host/elements/components/ImportMemory.h"

namespace {

// Returns the GlobalId that is stored with the element's type, or an empty text. If an import has made several types of
// components from one type in the file, these have the same id.
AString getGlobalIdOfType(const Element& element) {
    const Element* const type = element.getDocument()->getElement(element.getTypeId());
    return type ? getText(*type, IFC_TYPE_GUID) : AString();
}

// Returns the type's parameters, except sizes and those of the family, such as its material. These belong to the shape.
std::map<ElementId, ParameterValue> listTypeParameters(const Element& type) {
    std::map<ElementId, ParameterValue> parameters;
    for (const ElementId id : type.listParamsWithValue()) {
        const bool isOfShape = id == FAMILY_WIDTH_PARAM || id == FAMILY_HEIGHT_PARAM ||
                               elementCast<const ParamElemFamily>(type.getDocument()->getElement(id));
        if (!isOfShape) parameters.emplace(id, *type.getParameterValue(id));
    }
    return parameters;
}

bool areEqualTypes(const Element& type, const Element& other) {
    if (getNameInFile(type) != getNameInFile(other)) return false;
    return type.hasSameParametersAs(other) || listTypeParameters(type) == listTypeParameters(other);
}

AString getTypeClassName(const IFCAnyHandle& product) {
    if (product.isType(IFCEntityType::IfcDoor)) return "IfcDoorStyle";
    if (product.isType(IFCEntityType::IfcWindow)) return "IfcWindowStyle";
    if (product.isType(IFCEntityType::IfcWall)) return "IfcWallType";
    return product.getTypeName() + AString("Type");
}

}    // namespace

// Returns the element's type or, if an import has made several types from one in the file, the first of them with the
// same name and properties. Imports do that if products differ in openings or size, for example, or are built in place.
ElementId TypeObjects::findFirstEquivalentType(const Element& element) {
    const auto [known, isNew] = firstEquivalentType_.try_emplace(element.getTypeId(), element.getTypeId());
    const AString id = isNew && elementCast<const FamilyInstance>(&element) ? getGlobalIdOfType(element) : AString();
    if (id.empty()) return known->second;
    const Element& type = *element.getDocument()->getElement(element.getTypeId());
    std::vector<const Element*>& firstTypes = typesByGlobalId_[id];
    const auto first = std::ranges::find_if(
        firstTypes, [&](const Element* other) { return areFromSameFile(type, *other) && areEqualTypes(type, *other); });
    if (first == firstTypes.end()) firstTypes.push_back(&type);
    else known->second = (*first)->getId();
    return known->second;
}

// Adds shapes to a type object that doesn't have them yet. Mirrored products, for example, can't share those of the
// others. Styles of doors and windows keep the shape of their first product.
static void addShapes(const IFCAnyHandle& type, const IFCTypeInfo& shapes, bool isStyle) {
    std::vector<IFCAnyHandle> maps;
    type.get("RepresentationMaps", maps);
    if (std::ranges::find(maps, shapes.map3D) != maps.end() || (isStyle && !maps.empty())) return;
    const bool isFirst = maps.empty();
    maps.push_back(shapes.map3D);
    if (isFirst && shapes.map2D.hasValue()) maps.push_back(shapes.map2D);
    type.set("RepresentationMaps", maps);
}

bool TypeObjects::add(const Element& element, const ElementClass& kind, const IFCAnyHandle& product,
                      const IFCTypeInfo& shapes) {
    if (!element.getDocument()->getElement(element.getTypeId()) || !product.isType(IFCEntityType::IfcElement))
        return false;
    const ElementId type = findFirstEquivalentType(element);
    const auto [typeClass, isNewClass] = typeClasses_.try_emplace({type, product.getTypeName(), kind});
    if (isNewClass) typeClass->second = findTypeClass(element, kind, product);
    if (typeClass->second.name.empty()) return false;
    // A door that opens to the other side has another style. A mirrored cupboard has the same type, with an additional
    // shape.
    const bool hasStyle = product.isType(IFCEntityType::IfcDoor) || product.isType(IFCEntityType::IfcWindow);
    const bool isMirrored = hasStyle && shapes.styleTransform.determinant() < 0;
    const bool isStandard = product.isTypeOf("IfcWallStandardCase");
    const auto [typeObject, isNew] = typeObjects_.try_emplace({type, typeClass->second, isMirrored || isStandard});
    if (isNew) {
        typeObject->second = createType(element, kind, product, typeClass->second, shapes);
        const bool isChosenByUser = kind.source == ElementClass::Source::User;
        if (typeObject->second.hasValue())
            assignGlobalId(type, typeObject->second,
                           isMirrored || isChosenByUser || typeClass->second != findTypeClass(element, {}, product));
    } else if (shapes.map3D.hasValue() && typeObject->second.hasValue()) {
        addShapes(typeObject->second, shapes, hasStyle);
    }
    if (typeObject->second.hasValue()) session_.addTypeRelation(typeObject->second, product);
    return typeObject->second.hasValue();
}

// Gives the type's GlobalId to the type object of ordinary products, even if a variant is written first. Variants are
// for mirrored doors and windows, and for products with a class of their own.
void TypeObjects::assignGlobalId(ElementId type, const IFCAnyHandle& object, bool isVariant) {
    const auto [holder, isFirst] = globalIdHolders_.try_emplace(type, object, isVariant);
    if (isFirst || isVariant || !holder->second.second) return;
    const AString idOfHolder = holder->second.first.getString("GlobalId"), idOfObject = object.getString("GlobalId");
    holder->second.first.set("GlobalId", idOfObject);
    object.set("GlobalId", idOfHolder);
    holder->second = {object, false};
}

IFCAnyHandle TypeObjects::createType(const Element& element, const ElementClass& productClass,
                                     const IFCAnyHandle& product, const ElementClass& typeClass,
                                     const IFCTypeInfo& shapes) {
    const Element& type = *element.getDocument()->getElement(element.getTypeId());
    const AString& className = typeClass.name;
    AString predefinedType = typeClass.predefinedType;
    if (predefinedType.empty() && getGlobalIdOfType(element).empty()) predefinedType = productClass.predefinedType;
    if (predefinedType.empty() && product.isTypeOf("IfcWallStandardCase")) predefinedType = "STANDARD";
    if (predefinedType.empty() && className == AString("IfcColumnType") && getGlobalIdOfType(element).empty())
        predefinedType = "COLUMN";
    // The type object may exist already, because a panel of this type was written with its curtain wall.
    const bool isWritten = shapes.style.isValidType(IFCEntityType::IfcTypeObject) && shapes.style.isTypeOf(className);
    const IFCAnyHandle object =
        isWritten ? shapes.style
                  : ExporterIFCUtils::createTypeObject(session_, className, predefinedType, &element, &shapes);
    if (!object.hasValue()) return object;
    parameterSets_.addToType(type, object, product);
    // A type without a name gets the product's ObjectType as its name, as it would in the next import.
    const AString objectType = product.getString("ObjectType");
    const auto* const elementType = elementCast<const ElementType>(&type);
    if (elementType && ExporterIFCUtils::getFamilyAndTypeName(elementType).empty() && !objectType.empty())
        for (const char* attribute : {"Name", "ElementType"}) object.set(attribute, objectType);
    constexpr std::pair<const char*, const char*> kTextAttributes[] = {
        {IFCKept::TypeDescription, "Description"}, {IFCKept::ElementType, "ElementType"}, {IFCKept::TypeTag, "Tag"}};
    const bool isDuplicate = isIdOfAnotherElement(type, getText(type, IFC_TYPE_GUID));
    for (const auto& [parameter, attribute] : kTextAttributes) {
        const AString text = getText(type, parameter);
        const bool isTagOfOriginal = isDuplicate && attribute == AString("Tag");
        if (!text.empty() && !isTagOfOriginal) object.set(attribute, text);
    }
    return object;
}

// Returns whether an import has made up the type for products with the same shape. If such a type were written, the
// next import would take its generated name for a real one.
static bool isMadeUp(const Element& type, const IFCAnyHandle& product) {
    const auto* const elementType = elementCast<const ElementType>(&type);
    const bool isFromFile = !getText(type, IFCKept::TypeClass).empty() || !getText(type, DOOR_OPERATION_TYPE).empty() ||
                            !getText(type, WINDOW_OPERATION_TYPE).empty();
    return elementType && !isFromFile && product.getString("ObjectType").empty() &&
           !ParameterSets::hasWrittenParameters(type) && !ExporterIFCUtils::hasUserProperties(&type);
}

// Returns the class of the type object. Only that says whether a flow device is a pump, for example. Returns an empty
// class if no type object is needed, as for many types that an import has made up.
ElementClass TypeObjects::findTypeClass(const Element& element, const ElementClass& kind, const IFCAnyHandle& product) {
    using enum ElementClass::Source;
    const Element& type = *element.getDocument()->getElement(element.getTypeId());
    const AString classInFile = getText(type, IFCKept::TypeClass),
                  classInExportTable = ExporterIFCUtils::getIFCClassName(&element, session_);
    const auto getMoreGeneralClass = [&](const AString& name) {
        const AString productClass = name.empty() ? AString() : ExporterIFCUtils::getClassOfProducts(session_, name);
        return productClass.compareNoCase(name) == 0 ? AString() : productClass;
    };
    const auto fitsProduct = [&](const AString& name) {
        const AString productClass = getMoreGeneralClass(name);
        return !productClass.empty() && product.isTypeOf(productClass);
    };
    const bool isClassGiven = kind.source != Default && !canHavePredefinedType(product);
    // Files may have pumps as proxies with a pump type, but a tank that a user writes as a proxy or a wall needs no
    // tank type.
    const bool canUseClassInFile =
        kind.source == User ? fitsProduct(classInFile) : !getMoreGeneralClass(classInFile).empty();
    AString name;
    if (isClassGiven && fitsProduct(kind.name)) name = kind.name;
    else if (canUseClassInFile) name = classInFile;
    else if (fitsProduct(classInExportTable)) name = classInExportTable;

    const bool isDefaultClass = name.empty() || name == "IfcFurniture";    // the default for furnishing elements
    const Family* const family = getShownFamily(&element);
    const bool isInPlaceWithoutType = family && family->isInPlace() && getGlobalIdOfType(element).empty();
    if ((name.empty() && isInPlaceWithoutType) || (isDefaultClass && isMadeUp(type, product))) return {};
    ElementClass found{name.empty() ? getTypeClassName(product) : name + AString("Type"),
                       isClassGiven ? kind.predefinedType : AString()};
    if (found.predefinedType.empty() && found.name == classInFile + AString("Type"))
        found.predefinedType = getText(type, IFCKept::TypeKind);
    return found;
}
