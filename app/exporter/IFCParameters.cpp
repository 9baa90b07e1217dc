#include "app/exporter/IFCParameters.h"

#include "IFCAggregate.h"
#include "IFCKeptParameters.h"
#include "host/document/model/Parameters.h"

// "Fire Rating" and "FireRating" are the same to an export.
static AString simplify(AString name) {
    name.removeAll(u' ');
    name.removeAll(u'_');
    return name.toLower();
}

bool isOfUserForIFC(ElementId parameter, const ParamDef& def) {
    if (def.group != PG_IFC || parameter.isBuiltIn() || !def.propertySet.empty() || !def.propertyType.empty()) return false;    // imports leave theirs there, too
    const AString name = simplify(def.caption);
    return !name.startsWith(simplify(IFCKept::Attribute)) && name != simplify(IFCKept::NameOverride) && name != simplify(IFCKept::ObjectType);
}

TakenIFCParameters::TakenIFCParameters(const IFCAnyHandle& product, const std::vector<IFCPSetDescription>& described) {
    for (const IFCPSetDescription& set : described)
        for (const IFCPSetEntry& entry : set.getEntries())
            if (entry.getZolviParameterName() != entry.getPropertyName() && set.isAppropriateType(product)) add(entry.getZolviParameterName());
    std::set<IFCAnyHandle> relations, properties;
    product.getIfExist("IsDefinedBy", relations);
    for (const IFCAnyHandle& relation : relations) {
        const IFCAnyHandle set = relation.isType(IFCEntityType::IfcRelDefinesByProperties) ? relation.get("RelatingPropertyDefinition") : IFCAnyHandle();
        if (set.isType(IFCEntityType::IfcPropertySet) && set.getString("Name").startsWith("Pset_")) set.get("HasProperties", properties);
    }
    for (const IFCAnyHandle& property : properties) add(property.getString("Name"));
}

void TakenIFCParameters::add(const AString& name) { names_.insert(simplify(name)); }
bool TakenIFCParameters::contains(const AString& name) const { return names_.contains(simplify(name)); }
