#include "module/families/ParameterCreation.h"

ParamDef createParamDef(const ZUDParameterDefinition& definition) {
    ParamDef def{.caption = definition.name,
                 .type = definition.type,
                 .unit = definition.unit,
                 .restriction = definition.restriction,
                 .familyTypeCategory = definition.category,
                 .requireUnique = definition.requireUnique};
    if (definition.group.isValid()) def.group = definition.group;
    return def;
}

std::optional<ParamStorage> createDefaultParamStorage(const ParamDef& definition) {
    switch (definition.getStorageType()) {
        case ParamStorageType::String: return ParamStorage(AString());
        case ParamStorageType::Integer: return ParamStorage(definition.type == ParamType::YesNo ? 1 : 0);
        case ParamStorageType::Double:
            return ParamStorage(definition.restriction == ParamDefRestriction::Positive ? 1. : 0.);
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
