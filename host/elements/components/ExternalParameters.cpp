#include "host/elements/components/ExternalParameters.h"

#include "host/document/model/ADocument.h"

ParamElemExternal::~ParamElemExternal() = default;
LoadClassification::~LoadClassification() = default;

static std::map<Guid, ParamDef>& getSharedDefs() {
    static std::map<Guid, ParamDef> defs;
    return defs;
}

void shareParamDef(const Guid& guid, ParamDef def) { getSharedDefs().insert_or_assign(guid, std::move(def)); }

ElementId getOrCreateExternalParameter(ADocument& document, const Guid& guid) {
    for (const ParamElemExternal* parameter : document.getElements<ParamElemExternal>())
        if (parameter->getGuid() == guid) return parameter->getId();
    const auto def = getSharedDefs().find(guid);
    return def == getSharedDefs().end() ? ElementId()
                                        : document.add(std::make_unique<ParamElemExternal>(guid, def->second)).getId();
}

ElementId getOrCreateLoadClassification(ADocument& document, const AString& name) {
    for (const LoadClassification* classification : document.getElements<LoadClassification>())
        if (classification->getName() == name) return classification->getId();
    return document.add(std::make_unique<LoadClassification>(name)).getId();
}
