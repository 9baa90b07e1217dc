// The definition of a parameter.
#pragma once

#include "host/document/model/Element.h"
#include "host/document/model/ParameterGroups.h"
#include "host/document/model/Units.h"

enum class ParamType {
    None = 0,
    Text = 1,
    URL = 6,
    YesNo = 9,
    Integer = 11,
    Material = 13,
    FamilyType = 14,
    Value = 15,    // a number that may have a unit
    NoOfPoles = 16,
    FixtureUnit = 24,
    LoadClassification = 30,
};

ParamStorageType getStorageType(ParamType type);

// The value of a YesNo parameter that is neither yes (1) nor no (0).
constexpr int kUnknownYesNo = -1;

enum class ParamDefRestriction { Any = 1, Positive = 2 };

struct ParamDef {
    AString caption;
    ParamType type = ParamType::None;
    UnitType unit = UnitType::Number;
    ElementId group = PG_IDENTITY_DATA;
    ParamDefRestriction restriction = ParamDefRestriction::Any;
    ElementId familyTypeCategory;    // for ParamType::FamilyType
    bool requireUnique = false;
    AString propertySet, propertyType;    // of an IFC property, such as "Pset_WallCommon" and "IfcBoolean"

    ParamStorageType getStorageType() const { return ::getStorageType(type); }
    // Returns a value as users see it: "Yes", "2.5" or the name of an element. A quantity without a UnitType has the
    // unit of its file: "400 V".
    AString getDisplayText(const ADocument& document, const ParameterValue& value) const;
};

// A parameter that users or imports have defined.
class ParamElem : public ElementKind<ParamElem> {
public:
    explicit ParamElem(ParamDef def = {});
    ~ParamElem() override;

    const ParamDef& getParamDef() const { return def_; }
    void acquireParamDef(ParamDef def);    // replaces the definition
    AString getName() const override { return def_.caption; }

private:
    ParamDef def_;
};
