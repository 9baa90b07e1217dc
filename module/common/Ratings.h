// Properties of common sets that only users know. They say so by parameters of the same name: "AcousticRating", "Fire Exit".
#pragma once

#include <optional>
#include <vector>

#include "PropertyDescriptions.h"

class Element;

// Whose common sets have a property.
enum RatedKind : unsigned { kNotRated = 0, kRatedWall = 1, kRatedDoor = 2, kRatedWindow = 4, kRatedCurtainWall = 8, kRatedCovering = 16 };

struct RatingRow {
    const char* name;
    IFCPropertyType type;
    unsigned kinds;
};

inline constexpr RatingRow kRatings[] = {
    {"AcousticRating",       IFCPropertyType::Label,   kRatedWall | kRatedDoor | kRatedWindow | kRatedCurtainWall | kRatedCovering},
    {"SecurityRating",       IFCPropertyType::Label,   kRatedDoor | kRatedWindow},
    {"FlammabilityRating",   IFCPropertyType::Label,   kRatedCovering},
    {"SurfaceSpreadOfFlame", IFCPropertyType::Label,   kRatedWall | kRatedCurtainWall | kRatedCovering},
    {"Combustible",          IFCPropertyType::Boolean, kRatedWall | kRatedCurtainWall | kRatedCovering},
    {"Compartmentation",     IFCPropertyType::Boolean, kRatedWall},
    {"HandicapAccessible",   IFCPropertyType::Boolean, kRatedDoor},
    {"FireExit",             IFCPropertyType::Boolean, kRatedDoor},
    {"SelfClosing",          IFCPropertyType::Boolean, kRatedDoor},
    {"SmokeStop",            IFCPropertyType::Boolean, kRatedDoor | kRatedWindow},
    {"ThermalTransmittance", IFCPropertyType::Real,    kRatedWall | kRatedDoor | kRatedWindow | kRatedCurtainWall},
    {"Infiltration",         IFCPropertyType::Real,    kRatedDoor | kRatedWindow},
    {"GlazingAreaFraction",  IFCPropertyType::Real,    kRatedDoor | kRatedWindow},
    {"FragilityRating",      IFCPropertyType::Label,   kNotRated},    // of coverings, which in older files call it otherwise
};

struct Rating {
    const RatingRow* row;
    ParameterValue value;
};
// What users say of that element or type itself.
std::vector<Rating> listRatings(const Element& element);
