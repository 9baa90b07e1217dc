#include "module/import/products/ProductTypes.h"

#include "module/common/NamedAttributes.h"

IFCAnyHandle getTypeObject(const IFCAnyHandle& product) {
    IFCHandleSet definitions;
    product.getIfExist("IsDefinedBy", definitions);
    for (const IFCAnyHandle& definition : definitions)
        if (definition.isType(IFCEntityType::IfcRelDefinesByType)) return definition.get("RelatingType");
    return {};
}

AString getTypeName(const IFCAnyHandle& product, const IFCAnyHandle& typeObject) {
    const AString name = typeObject.hasValue() ? typeObject.getString("Name") : AString();
    return name.empty() ? getObjectType(product) : name;
}

AString getFamilyName(const IFCAnyHandle& product, ResourceId thing) {
    const AString type = getObjectType(product), name = getNameLabel(product);
    return type.empty() ? AString::format("%s %d", name.empty() ? AString::loadString(thing) : name, product.stepId()) : type;
}
