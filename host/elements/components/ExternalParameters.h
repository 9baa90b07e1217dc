// Parameters that several projects share. GUIDs identify their definitions.
//
//   shareParamDef(guid, {.caption = "Sound Reduction", .type = ParamType::Value});
//   ElementId parameter = getOrCreateExternalParameter(document, guid);
#pragma once

#include "host/document/model/DocumentHistory.h"
#include "host/document/model/ParamDef.h"

class ParamElemExternal final : public ElementKind<ParamElemExternal, ParamElem> {
public:
    ParamElemExternal(const Guid& guid, ParamDef def) : ElementKind(std::move(def)), guid_(guid) {}
    ~ParamElemExternal() override;

    const Guid& getGuid() const { return guid_; }

private:
    Guid guid_;
};

// Makes a definition available to all documents until the application ends.
void shareParamDef(const Guid& guid, ParamDef def);

// Returns -1 if the document has no such parameter and none was shared.
ElementId getOrCreateExternalParameter(ADocument& document, const Guid& guid);

// A kind of electrical load, such as "Lighting". It can be the value of a parameter.
class LoadClassification final : public ElementKind<LoadClassification> {
public:
    explicit LoadClassification(const AString& name) { setName(name); }
    ~LoadClassification() override;
};

ElementId getOrCreateLoadClassification(ADocument& document, const AString& name);
