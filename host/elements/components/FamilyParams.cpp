#include "host/elements/components/FamilyParams.h"

#include <algorithm>

#include "host/document/model/ADocument.h"
#include "host/elements/components/Family.h"

ParamElemFamily::~ParamElemFamily() = default;

const FamilyParam* FamilyParams::getParam(ElementId id) const {
    const auto param = std::find_if(params_.begin(), params_.end(), [id](const FamilyParam& p) { return p.id == id; });
    return param == params_.end() ? nullptr : &*param;
}

const FamilyParam* FamilyParams::lookup(const ADocument& document, const AString& name) const {
    for (const FamilyParam& param : params_)
        if (const ParamDef* def = getParamDef(document, param.id); def && def->caption == name) return &param;
    return nullptr;
}

Err FamilyParams::setValue(ElementId id, const ParamStorage& value) {
    auto* param = const_cast<FamilyParam*>(getParam(id));
    if (!param || param->value.getStorageType() != value.getStorageType()) return 1;
    param->value = value;
    return 0;
}

int FamilyTypeTable::find(const AString& name) const {
    const auto type = std::find_if(types_.begin(), types_.end(), [&](const FamilyTypePair& t) { return t.name == name; });
    return type == types_.end() ? -1 : static_cast<int>(type - types_.begin());
}

ElementId createParamDefFamily(Family& family, ParamDef def, const ParamStorage& value, bool isInstance) {
    if (def.getStorageType() != value.getStorageType()) return {};
    ADocument& document = *family.getDocument();
    const ParamElemFamily& parameter = document.add(std::make_unique<ParamElemFamily>(std::move(def)));
    // Neither can fail: both the family and the new parameter are in this document.
    (void)registerElementWithFamily(document, family.getId(), parameter.getId());
    (void)family.addUserParam({parameter.getId(), value, isInstance});
    return parameter.getId();
}

// --- Family ----------------------------------------------------------------------------------------------

Err Family::addUserParam(FamilyParam param) {
    if (params_.getParam(param.id)) return 1;
    change();
    params_.add(std::move(param));
    return 0;
}

Err Family::applyParams(const FamilyParams& params) {
    change();
    Err err = 0;
    for (const FamilyParam& param : params.getAll())
        if (params_.getParam(param.id) && params_.setValue(param.id, param.value)) err = 1;
    for (const Binding& binding : bindings_) {
        Element* element = getDocument()->getElement(binding.element);
        const FamilyParam* param = params_.getParam(binding.familyParam);
        if (element && param && element->setParameterValue(binding.parameter, param->value)) err = 1;
    }
    return err;
}

Err Family::bindProp(ElementId elementId, ElementId parameter, ElementId familyParam) {
    Element* element = getDocument()->getElement(elementId);
    const FamilyParam* param = params_.getParam(familyParam);
    if (!element || !param) return 1;
    if (Err err = element->setParameterValue(parameter, param->value)) return err;
    change();
    bindings_.push_back({elementId, parameter, familyParam});
    return 0;
}

Err FamilySymbol::setParams(const FamilyParams& params) {
    Err err = 0;
    for (const FamilyParam& param : params.getAll())
        if (!param.isInstance && setParameterValue(param.id, param.value) && addParam(param.id, param.value)) err = kParameterRefused;
    return err;
}
