#include "module/common/IFCParamElemProjMap.h"

#include <set>

#include "host/document/model/ADocument.h"
#include "host/document/model/Parameters.h"

static bool isImported(const ParamDef& def) { return !def.propertySet.empty() || !def.propertyType.empty(); }

// Returns all that identifies a parameter, in lower case. This must be fast: imports call it for each property of each
// element.
static AString makeKey(const ParamDef& def, bool forTypes) {
    std::u16string key;
    key.reserve(def.propertySet.size() + def.caption.size() + def.propertyType.size() + 4);
    key.append(def.propertySet.view()) += u'\n';
    key.append(def.caption.view()) += u'\n';
    key.append(def.propertyType.view()) += static_cast<char16_t>(def.type);
    if (!isImported(def)) key += forTypes ? u'T' : u'I';
    return AString(std::move(key)).toLower();
}

IFCParamElemProjMap::IFCParamElemProjMap(ADocument& document) : document_(document) {
    std::set<std::pair<ElementId, bool>> boundParameters;
    for (const ParamBinding* binding : document.getElements<ParamBinding>()) {
        const bool forTypes = binding->getKind() == ParamBinding::Types;
        bindings_[{binding->getParameterId(), binding->getBoundCategoryId(), forTypes}] = binding->getId();
        boundParameters.emplace(binding->getParameterId(), forTypes);
    }
    for (const ParamElemProject* parameter : document.getElements<ParamElemProject>()) {
        const ParamDef& def = parameter->getParamDef();
        const ElementId id = parameter->getId();
        if (!isImported(def)) userParameters_.emplace(def.caption.toLower(), id);
        // True if both types and elements have the parameter, or if it isn't bound to any yet.
        const bool isForBoth = boundParameters.contains({id, false}) == boundParameters.contains({id, true});
        for (const bool forTypes : {false, true})
            if (isForBoth || boundParameters.contains({id, forTypes}))
                parametersByKey_.emplace(makeKey(def, forTypes), id);
    }
}

ElementId IFCParamElemProjMap::findUserParameter(const AString& name) const {
    const auto found = userParameters_.find(name.toLower());
    return found == userParameters_.end() ? ElementId() : found->second;
}

bool IFCParamElemProjMap::isBound(ElementId parameter, ElementId category, bool forTypes) const {
    const auto binding = bindings_.find({parameter, category, forTypes});
    return binding != bindings_.end() && document_.getElement(binding->second);
}

ElementId IFCParamElemProjMap::getOrCreate(const ParamDef& def, ElementId category, bool forTypes) {
    if (def.getStorageType() == ParamStorageType::None) return {};
    ElementId& parameter = parametersByKey_[makeKey(def, forTypes)];
    if (!document_.getElement(parameter)) parameter = document_.add(std::make_unique<ParamElemProject>(def)).getId();
    if (category.isValid() && !isBound(parameter, category, forTypes)) {
        auto binding = std::make_unique<ParamBinding>(parameter, category,
                                                      forTypes ? ParamBinding::Types : ParamBinding::Instances);
        bindings_[{parameter, category, forTypes}] = document_.add(std::move(binding)).getId();
    }
    return parameter;
}

ElementId getOrCreateProjectParameter(ADocument& document, const ParamDef& def, ElementId category, bool forTypes) {
    return IFCParamElemProjMap(document).getOrCreate(def, category, forTypes);
}
