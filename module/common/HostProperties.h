// Connects properties in files, such as "LoadBearing" of a wall or "FloorCovering" of a room, with the host's own
// parameters. Imported properties can refer to such a parameter, so that exports write its current value. Users can
// also add properties of the common sets as parameters, which exports then write.
#pragma once

#include <optional>
#include <vector>

#include "IFCCommonSets.h"
#include "IFCValueRecords.h"
#include "host/document/model/ParamDef.h"

// Returns a parameter of the element, its type or its wall that has the same meaning and value, and can replace the
// property. Returns -1 if there is none. The element's own text parameters only qualify if they are empty, and are then
// set to the value.
ElementId findOrSetEquivalentParameter(Element& element, const ParamDef& property, const ParameterValue& value);

// Returns the value of any parameter. If it refers to another parameter, returns the current value of that one. If
// users have added a common property such as "AcousticRating" since the import, it replaces the imported one.
std::optional<ParameterValue> getPropertyValue(const Element& element, ElementId parameter);

// A property of the common sets that a user has added as a parameter, such as "AcousticRating".
struct UserProperty {
    const IFCCommonSets::Property* property;
    ParameterValue value;
    ElementId parameter;
};
// Returns the common properties that users have added to the element itself, without those of its type.
std::vector<UserProperty> listUserProperties(const Element& element);

// Returns properties that an export adds to the common sets of an element: those that users have added, and the host's
// own values, unless an import assumes them anyway. User properties may also go into `setOfClass`, the common set of
// the element's class, which may be null.
std::vector<IFCOwnProperty> listPropertiesForCommonSets(const Element& element, const IFCCommonSets::Set* setOfClass);
