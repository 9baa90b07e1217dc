// The project parameters that a document has.
//
//   IFCParamElemProjMap parameters(document);
//   ElementId maker = parameters.getOrCreate({.caption = "Maker", .type = ParamType::Text}, OST_Doors, false);
//
// Users' own are told apart by name and kind, and by whether types have them; those that were imported by
// the property, too.
#pragma once

#include <map>
#include <unordered_map>

#include "host/document/model/ADocument.h"
#include "host/document/model/ParamDef.h"

class IFCParamElemProjMap {
public:
    // Parameters that others make afterwards aren't seen. Those that are undone or deleted are made again.
    explicit IFCParamElemProjMap(ADocument& document);

    // Elements of the category have it from now on, or their types. -1 for a kind that holds no values.
    ElementId getOrCreate(const ParamDef& def, ElementId category, bool forTypes);
    // The users' own one of that name, of any kind; -1 when there is none.
    ElementId findOwn(const AString& name) const;
    bool isBound(ElementId parameter, ElementId category, bool forTypes) const;

private:
    ADocument& document_;
    std::unordered_map<AString, ElementId> own_, all_;    // by name, and by all that tells them apart; in small letters
    // By parameter, category, and whether for types.
    std::map<std::tuple<ElementId, ElementId, bool>, ElementId> bindings_;
};

// For somebody who needs just one.
ElementId getOrCreateProjectParameter(ADocument& document, const ParamDef& def, ElementId category, bool forTypes);
