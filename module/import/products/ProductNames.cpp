#include "module/import/products/ProductNames.h"

#include "module/common/NamedAttributes.h"
#include "module/import/creation/ElementCreator.h"
#include "module/import/session/Relations.h"

AString getTypeName(const IFCAnyHandle& product, const IFCAnyHandle& typeObject) {
    const AString name = typeObject.hasValue() ? typeObject.getString("Name") : AString();
    return name.empty() ? getObjectType(product) : name;
}

// Our own exports write "family:type" there, which would grow each time.
static AString getObjectTypeWithoutStyle(const IFCAnyHandle& product) {
    const AString objectType = getObjectType(product), end = ":" + getTypeName(product, getTypeObject(product));
    return objectType.size() > end.size() && objectType.endsWith(end) ? objectType.left(objectType.size() - end.size()) : objectType;
}

AString getFamilyName(const IFCAnyHandle& product, ResourceId thing) {
    const AString type = getObjectTypeWithoutStyle(product), name = getNameLabel(product);
    return type.empty() ? AString::format("%s %d", name.empty() ? AString::loadString(thing) : name, product.stepId()) : type;
}

void keepNames(const IFCAnyHandle& product, ElementCreator& creator) {
    const IFCAnyHandle type = getTypeObject(product);
    creator.setTypeOfFile(getTypeName(product, type), type.hasValue() ? type.getString("GlobalId") : AString());
    keepDescription(product, creator.getProperties());
}

void keepDescription(const IFCAnyHandle& object, IFCPropertyMap& properties) {
    for (const auto& [attribute, parameter] : {std::pair("ObjectType", "ObjectTypeOverride"), std::pair("Description", "IfcDescription")})
        if (const AString text = object.getString(attribute); !text.empty()) properties[parameter] = IFCValue::createAsLabel(text);
}
