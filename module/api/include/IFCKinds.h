// The attributes with the predefined types of products, such as a railing's HANDRAIL. An import keeps their values, and
// an export writes them.
#pragma once

#include "IFCEntityType.h"

struct IFCKindRow {
    IFCEntityType type;
    const char* attribute;
    const char* otherwise = nullptr;    // written if the predefined type is unknown; null leaves the attribute unset
};

// clang-format off
inline constexpr IFCKindRow kIFCKinds[] = {
    {IFCEntityType::IfcCovering,                  "PredefinedType"},
    {IFCEntityType::IfcElectricDistributionPoint, "DistributionPointFunction", "NOTDEFINED"},
    {IFCEntityType::IfcElementAssembly,           "PredefinedType",            "NOTDEFINED"},
    {IFCEntityType::IfcFooting,                   "PredefinedType",            "NOTDEFINED"},
    {IFCEntityType::IfcPile,                      "PredefinedType",            "NOTDEFINED"},
    {IFCEntityType::IfcProxy,                     "ProxyType",                 "PRODUCT"},
    {IFCEntityType::IfcRailing,                   "PredefinedType"},
    {IFCEntityType::IfcRamp,                      "ShapeType",                 "NOTDEFINED"},
    {IFCEntityType::IfcReinforcingBar,            "BarRole",                   "NOTDEFINED"},
    {IFCEntityType::IfcRoof,                      "ShapeType",                 "NOTDEFINED"},
    {IFCEntityType::IfcSlab,                      "PredefinedType"},
    {IFCEntityType::IfcStair,                     "ShapeType",                 "NOTDEFINED"},
    {IFCEntityType::IfcTendon,                    "PredefinedType",            "NOTDEFINED"},
    {IFCEntityType::IfcTransportElement,          "OperationType",             "NOTDEFINED"},
};
// clang-format on
