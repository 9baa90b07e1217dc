#include "module/families/ParameterKinds.h"

ParamDef createParamDef(const ZUDParameterDefinition& definition) {
    ParamDef def{.caption = definition.name, .type = definition.type, .unit = definition.unit, .restriction = definition.restriction,
                 .familyTypeCategory = definition.category, .requireUnique = definition.requireUnique};
    if (definition.group.isValid()) def.group = definition.group;
    return def;
}

std::optional<ParamStorage> createDefaultParamStorage(const ParamDef& definition) {
    switch (definition.getStorageType()) {
    case ParamStorageType::String: return ParamStorage(AString());
    case ParamStorageType::Integer: return ParamStorage(definition.type == ParamType::YesNo ? 1 : 0);
    case ParamStorageType::Double: return ParamStorage(definition.restriction == ParamDefRestriction::Positive ? 1. : 0.);
    case ParamStorageType::ElementId: return ParamStorage(ElementId());
    case ParamStorageType::None: break;
    }
    return {};
}

ElementId createFamilyParameter(Family& family, const ZUDParameterDefinition& definition) {
    const ParamDef def = createParamDef(definition);
    const std::optional<ParamStorage> value = createDefaultParamStorage(def);
    return value ? createParamDefFamily(family, def, *value, definition.isInstance) : ElementId();
}

// Of several bindings all are for types, or none is.
static bool isFor(const ADocument& document, ElementId parameter, bool types) {
    for (const ParamBinding* binding : document.getElements<ParamBinding>())
        if (binding->getParameterId() == parameter) return (binding->getKind() == ParamBinding::Types) == types;
    return true;
}

ElementId getOrCreateProjectParameter(ADocument& document, const ParamDef& definition, ElementId category, bool forTypes) {
    if (definition.getStorageType() == ParamStorageType::None) return {};
    ElementId parameter;
    for (const ParamElemProject* present : document.getElements<ParamElemProject>()) {
        const ParamDef& def = present->getParamDef();
        const bool isImported = !def.propertySet.empty() || !def.propertyType.empty();
        if (isImported || def.type != definition.type || def.caption.compareNoCase(definition.caption) != 0) continue;
        if (isFor(document, present->getId(), forTypes)) parameter = present->getId();
    }
    if (!parameter.isValid()) parameter = document.add(std::make_unique<ParamElemProject>(definition)).getId();
    if (!isParameterBound(document, parameter, category, forTypes))
        document.add(std::make_unique<ParamBinding>(parameter, category, forTypes ? ParamBinding::Types : ParamBinding::Instances));
    return parameter;
}
