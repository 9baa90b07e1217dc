// Which attribute says of what kind a product is, as a railing that is a handrail. An import keeps what stands there,
// and an export writes it.
#pragma once

#include "IFCEntityType.h"

struct IFCKindRow {
    IFCEntityType type;
    const char* attribute;
    const char* otherwise = nullptr;    // when nobody knows; null where the attribute may be left out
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
