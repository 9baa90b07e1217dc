// Properties that have another name in the host: "HeatingDryBulb" of a room is its "Inside Dry Bulb Temperature -
// Heating".
#pragma once

#include "host/base/AString.h"
#include "host/document/model/Units.h"

struct HostParameterName {
    const char* property;    // with the name of its set: "Pset_SpaceThermalDesign:HeatingDryBulb"
    const char* parameter;
    UnitType unit = UnitType::Number;    // in the host; files may have plain numbers
};

// Returns null if the property has no other name in the host.
const HostParameterName* findHostParameterName(const AString& property);
