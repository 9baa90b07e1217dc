// Properties that the host has itself, such as "LoadBearing" of a wall or "FloorCovering" of a room. An import makes
// them refer to the host's own parameter, and an export reads that, so that the file has the users' changes.
#pragma once

#include <optional>
#include <vector>

#include "IFCCommonSets.h"
#include "IFCValueRecords.h"
#include "host/document/model/ParamDef.h"

// Returns a parameter of the element, its type or its wall that has the same meaning and value, and can replace the
// property. Returns -1 if there is none. If the host has a text parameter for it that is still empty, that is first set
// to the value.
ElementId findOrSetEquivalentParameter(Element& element, const ParamDef& property, const ParameterValue& value);

// Returns the value of any parameter. If it refers to another parameter, returns the current value of that one. Ratings
// that users have added since the import replace imported ones.
std::optional<ParameterValue> getPropertyValue(const Element& element, ElementId parameter);

struct Rating {
    const IFCCommonSets::Property* property;
    ParameterValue value;
    ElementId parameter;
};
// Returns the ratings, such as "AcousticRating", that users have given the element itself. Those of its type aren't
// included.
std::vector<Rating> listRatings(const Element& element);

// Returns properties that an export adds to the common sets of an element: ratings by users, and the host's own values,
// unless an import assumes them anyway. Ratings may also go into `setOfClass`, the common set of the element's class,
// which may be null.
std::vector<IFCOwnProperty> listPropertiesForCommonSets(const Element& element, const IFCCommonSets::Set* setOfClass);
