#include "module/import/products/ProductNames.h"

#include "module/common/NamedAttributes.h"

AString getTypeName(const IFCAnyHandle& product, const IFCAnyHandle& typeObject) {
    const AString name = typeObject.hasValue() ? typeObject.getString("Name") : AString();
    return name.empty() ? getObjectType(product) : name;
}

AString getFamilyName(const IFCAnyHandle& product, ResourceId thing) {
    const AString type = getObjectType(product), name = getNameLabel(product);
    return type.empty() ? AString::format("%s %d", name.empty() ? AString::loadString(thing) : name, product.stepId()) : type;
}
