// Finds and creates the project parameters of a document.
//
//   IFCParamElemProjMap parameters(document);
//   ElementId maker = parameters.getOrCreate({.caption = "Maker", .type = ParamType::Text}, OST_Doors, false);
//
// Users' parameters are identified by name, kind, and whether types have them; imported ones by name, kind, and the set
// and type of the property.
#pragma once

#include <map>
#include <unordered_map>

#include "host/document/model/ADocument.h"
#include "host/document/model/ParamDef.h"

class IFCParamElemProjMap {
public:
    // Parameters that are created later without this map aren't found. Deleted ones are recreated when needed.
    explicit IFCParamElemProjMap(ADocument& document);

    // Finds or creates the parameter, and gives it to the elements of the category, or to their types. Returns -1 for a
    // kind that holds no values.
    ElementId getOrCreate(const ParamDef& def, ElementId category, bool forTypes);
    // Returns the user's parameter of that name, of any kind, or -1. Only finds those that existed before this map.
    ElementId findUserParameter(const AString& name) const;
    bool isBound(ElementId parameter, ElementId category, bool forTypes) const;

private:
    ADocument& document_;
    std::unordered_map<AString, ElementId> userParameters_;     // by name in lower case
    std::unordered_map<AString, ElementId> parametersByKey_;    // all parameters, by their key (see makeKey)
    // Bindings by parameter, category, and whether they are for types.
    std::map<std::tuple<ElementId, ElementId, bool>, ElementId> bindings_;
};

// Finds or creates a single parameter, for callers without a map.
ElementId getOrCreateProjectParameter(ADocument& document, const ParamDef& def, ElementId category, bool forTypes);
