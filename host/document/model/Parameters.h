// Parameters of elements: their definitions, and the categories that have them.
//
//   if (const auto comments = wall.getParameterValue(ALL_MODEL_INSTANCE_COMMENTS); comments && comments->isString())
//       print(comments->asString());
//   if (Err err = wall.setParameterValue(IFC_GUID, StringParameterValue(guid))) return err;
//
// Built-in parameters are rows of BuiltInParameters.h. Project parameters are elements, and bindings say which
// categories have them.
#pragma once

#include "host/document/model/BuiltInParameters.h"
#include "host/document/model/ParamDef.h"

// Return null for an unknown parameter. The second function only finds built-in ones.
const ParamDef* getParamDef(const ADocument& document, ElementId parameter);
const ParamDef* findBuiltInParamDef(ElementId parameter);

// Look up the project parameters that the elements of a category have or, with `forTypes`, their types.
bool isParameterBound(const ADocument& document, ElementId parameter, ElementId category, bool forTypes);
std::vector<ElementId> getBoundParameters(const ADocument& document, ElementId category, bool forTypes);

AString getParameterGroupName(ElementId group);
ElementId getGroupIdByName(const AString& name);    // -1 if there is none

class ParamElemProject final : public ElementKind<ParamElemProject, ParamElem> {
public:
    using ElementKind::ElementKind;
    ~ParamElemProject() override;
};

// Gives a project parameter to the elements of a category, or to their types.
class ParamBinding final : public ElementKind<ParamBinding> {
public:
    enum Kind { Instances = 1, Types = 2 };

    ParamBinding(ElementId parameter, ElementId category, Kind kind);
    ~ParamBinding() override;

    ElementId getParameterId() const { return parameter_; }
    ElementId getBoundCategoryId() const { return category_; }
    Kind getKind() const { return kind_; }

protected:
    void listParents(std::vector<ElementId>& parents) const override;

private:
    ElementId parameter_, category_;
    Kind kind_;
};
