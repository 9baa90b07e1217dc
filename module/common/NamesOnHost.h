// Properties that the host calls by a name of its own: "HeatingDryBulb" of a room is its "Inside Dry Bulb
// Temperature - Heating".
#pragma once

#include "host/base/AString.h"
#include "host/document/model/Units.h"

struct NameOnHost {
    const char* property;    // after that of its set, as in "Pset_SpaceThermalDesign:HeatingDryBulb"
    const char* parameter;
    UnitType unit = UnitType::Number;    // on the host. In files, all are plain numbers or texts.
};

// Null for all others.
const NameOnHost* findNameOnHost(const AString& property);
