#include "module/import/products/ProductNames.h"

#include <map>

#include "IFCKeptParameters.h"
#include "host/base/DiagnosticListener.h"
#include "module/common/NamedAttributes.h"
#include "module/import/creation/ElementCreatorSet.h"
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

AString getNameWithDefault(const IFCAnyHandle& product, ResourceId thing) {
    const AString type = getObjectTypeWithoutStyle(product), name = getNameLabel(product);
    return type.empty() ? AString::format("%s %d", name.empty() ? AString::loadString(thing) : name, product.stepId()) : type;
}

// Doors and windows have styles instead, which are read with them.
static TypeOfFile readType(const IFCAnyHandle& type) {
    const DiagnosticSilence quiet;    // some types are of no particular kind
    AString kind = type.getEnum(type.isType(IFCEntityType::IfcFurnitureType) ? "AssemblyPlace" : "PredefinedType");
    if (kind.compareNoCase("NOTDEFINED") == 0) kind = AString();
    const AString className = type.getTypeName();
    const std::pair<const char*, AString> texts[] = {
        {IFCKept::TypeClass, className.left(className.size() - AString("Type").size())},
        {IFCKept::TypeKind, kind},
        {IFCKept::TypeDescription, type.getString("Description")},
        {IFCKept::ElementType, type.getString("ElementType")},
        {IFCKept::TypeTag, type.getString("Tag")},
    };
    TypeOfFile description;
    for (const auto& [parameter, text] : texts)
        if (!text.empty()) description.properties[parameter] = IFCValue::createAsLabel(text);
    return description;
}

// A parameter for each system: "DIN 277" says "721: Store rooms". There is a line for each of several classes.
static void keepClassification(const IFCAnyHandle& product, IFCPropertyMap& properties) {
    IFCHandleSet relations;
    product.getIfExist("HasAssociations", relations);
    std::map<AString, AString> bySystem;
    for (const IFCAnyHandle& relation : relations) {
        const IFCAnyHandle reference = relation.isType(IFCEntityType::IfcRelAssociatesClassification) ? relation.get("RelatingClassification") : IFCAnyHandle();
        if (!reference.isType(IFCEntityType::IfcClassificationReference)) continue;
        const IFCAnyHandle system = reference.get("ReferencedSource");
        const AString name = system.hasValue() ? system.getString("Name") : AString(), title = reference.getString("Name");
        AString& text = bySystem[name.empty() ? AString("Classification") : name];
        if (!text.empty()) text += "\n";
        text += reference.getString("ItemReference") + (title.empty() ? AString() : ": " + title);
    }
    for (const auto& [system, text] : bySystem)
        if (!text.empty()) properties[AString(IFCKept::Classification) + ":" + system] = IFCValue::createAsLabel(text);
}

void keepNames(const IFCAnyHandle& product, ElementCreator& creator, ElementCreatorSet& creators) {
    const IFCAnyHandle type = getTypeObject(product);
    const AString typeId = type.hasValue() ? type.getString("GlobalId") : AString();
    creator.setTypeOfFile(getTypeName(product, type), typeId);
    if (type.isType(IFCEntityType::IfcElementType) && !typeId.empty() && !creators.isDescribed(typeId)) creators.describeType(typeId, readType(type));
    creator.setDescription(product.getString("Description"));
    const AString objectType = getObjectType(product);
    if (!objectType.empty()) creator.getProperties()[IFCKept::ObjectType] = IFCValue::createAsLabel(objectType);
    keepClassification(product, creator.getProperties());
    const AString tag = product.isType(IFCEntityType::IfcElement) ? product.getString("Tag") : AString();
    if (!tag.empty()) creator.getProperties()[IFCKept::Tag] = IFCValue::createAsLabel(tag);
}

void keepDescription(const IFCAnyHandle& object, IFCPropertyMap& properties) {
    for (const auto& [attribute, parameter] : {std::pair("ObjectType", IFCKept::ObjectType), std::pair("Description", IFCKept::Description)})
        if (const AString text = object.getString(attribute); !text.empty()) properties[parameter] = IFCValue::createAsLabel(text);
}
