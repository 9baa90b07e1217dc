// The parameters that a family defines, and its types, each a named set of values.
//
//   const ParamDef def{.caption = "Seat", .type = ParamType::Material};
//   ElementId material = createParamDefFamily(family, def, ParamStorage(oak));
//   family.bindProp(seat, MATERIAL_ID_PARAM, material);             // the seat's material follows the parameter
//   family.applyParams(family.getFamilyTypeTable()[1].params);      // another type's values
#pragma once

#include <optional>
#include <vector>

#include "host/document/model/ParamDef.h"

struct FamilyParam {
    ElementId id;
    ParamStorage value{0};
    bool isInstance = false;    // each instance has a value of its own
};

class FamilyParams {
public:
    const std::vector<FamilyParam>& getAll() const { return params_; }
    // These two functions return null if there is no such parameter.
    const FamilyParam* getParam(ElementId id) const;
    const FamilyParam* lookup(const ADocument& document, const AString& name) const;    // by the parameter's caption
    void add(FamilyParam param) { params_.push_back(std::move(param)); }
    // Fails if there is no such parameter, or if its value is of another kind.
    Err setValue(ElementId id, const ParamStorage& value);
    // Removes the parameter `old`, and puts `replacement` in its position, with the value of `old` if it is of the same
    // kind. Fails if one of them is missing, or if they are the same.
    Err replace(ElementId old, ElementId replacement);

private:
    std::vector<FamilyParam> params_;
};

struct FamilyTypePair {
    AString name;
    FamilyParams params;
    ElementId symbol = {};    // -1 until it is made
};

// The types of a family, one of which is current.
class FamilyTypeTable {
public:
    int size() const { return static_cast<int>(types_.size()); }
    const FamilyTypePair& operator[](int i) const { return types_[i]; }
    FamilyTypePair& operator[](int i) { return types_[i]; }
    int getIndex() const { return currentIndex_; }
    void setIndex(int index) { currentIndex_ = index; }
    int find(const AString& name) const;    // -1 when there is none
    void appendOne(FamilyTypePair type) { types_.push_back(std::move(type)); }
    void remove(int i) { types_.erase(types_.begin() + i); }

private:
    std::vector<FamilyTypePair> types_;
    int currentIndex_ = 0;
};

// A parameter that a family defines.
class ParamElemFamily final : public ElementKind<ParamElemFamily, ParamElem> {
public:
    using ElementKind::ElementKind;
    ~ParamElemFamily() override;
};

class Family;

// Adds a parameter to the family. Returns -1 if value and definition are of different kinds.
ElementId createParamDefFamily(Family& family, ParamDef def, const ParamStorage& value, bool isInstance = false);
