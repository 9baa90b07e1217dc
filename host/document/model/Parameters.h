// Values that elements carry under the id of a parameter, and what the parameters are.
//
//   if (const auto mark = wall.getParameterValue(ALL_MODEL_INSTANCE_COMMENTS); mark && mark->isString())
//       print(mark->asString());
//   wall.setParameterValue(IFC_GUID, StringParameterValue(guid));
//
// Built-in parameters are rows of BuiltInParameters.h. Project parameters are elements, and bindings say which
// categories have them.
#pragma once

#include <variant>

#include "host/document/model/Element.h"
#include "host/document/model/Units.h"

// What a parameter is to its users. The numbers are the host's own.
enum class ParamType {
    None = 0,
    Text = 1,
    URL = 6,
    YesNo = 9,
    Integer = 11,
    Material = 13,
    FamilyType = 14,
    Value = 15,               // a number with a unit
    NoOfPoles = 16,
    FixtureUnit = 24,
    LoadClassification = 30,
};

ParamStorageType getStorageType(ParamType type);

// The value of a YesNo parameter when nobody knows. Otherwise it is 1 or 0.
constexpr int kUnknownYesNo = -1;

enum class ParamDefRestriction { Any = 1, Positive = 2 };

struct ParamDef {
    AString caption;
    ParamType type = ParamType::None;
    UnitType unit = UnitType::Number;
    ElementId group = PG_IDENTITY_DATA;
    ParamDefRestriction restriction = ParamDefRestriction::Any;
    ElementId familyTypeCategory;      // of a family type parameter
    bool requireUnique = false;
    AString propertySet, propertyType;  // that an imported property had in its file

    ParamStorageType getStorageType() const { return ::getStorageType(type); }
    // How users read a value: "Yes", "2.5", "400 V" for what the document has no unit of its own for, the name of the element that an id stands for.
    AString getDisplayText(const ADocument& document, const ParameterValue& value) const;
};

// Of a built-in or a project parameter. Null for an unknown one.
const ParamDef* getParamDef(const ADocument& document, ElementId parameter);
const ParamDef* findBuiltInParamDef(ElementId parameter);

// Which project parameters the elements of a category have, or their types.
bool isParameterBound(const ADocument& document, ElementId parameter, ElementId category, bool forTypes);
std::vector<ElementId> getBoundParameters(const ADocument& document, ElementId category, bool forTypes);

AString getParameterGroupName(ElementId group);
ElementId getGroupIdByName(const AString& name);    // -1 when there is none

// A parameter that users or imports have made.
class ParamElem : public ElementKind<ParamElem> {
public:
    explicit ParamElem(ParamDef def = {});
    ~ParamElem() override;

    const ParamDef& getParamDef() const { return def_; }
    void acquireParamDef(ParamDef def);
    AString getName() const override { return def_.caption; }

private:
    ParamDef def_;
};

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
