#include "module/import/products/ProductNames.h"

#include <map>

#include "IFCKeptParameters.h"
#include "module/common/NamedAttributes.h"
#include "module/import/creation/ElementCreator.h"
#include "module/import/products/TypesOfFile.h"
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

void keepNames(const IFCAnyHandle& product, ImportSession& session, ElementCreator& creator) {
    const IFCAnyHandle type = getTypeObject(product);
    creator.setTypeOfFile(getTypeOfFile(type, session));
    creator.setTypeName(getTypeName(product, type), getObjectTypeWithoutStyle(product));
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
