#include "module/toolkit/LiteralTables.h"

int getIFCRoofType(const AString& text) {
    constexpr int kFreeform = 13, kNotDefined = 14;
    if (namesMatch(text, "ROOFTYPEENUM") || namesMatch(text, "ROOFTYPEENUMFREEFORM")) return kFreeform;
    const int type = parseWithOptionalEnding("ROOF", getRoofTypeLiteral, text, kNotDefined);
    // FREEFORM is only recognised by the texts above, not by the literal itself.
    return type == kFreeform ? kNotDefined : type;
}

int getIFCSlabType(const AString& text) {
    constexpr int kFloor = 1;
    return getSlabTypeLiteral.parse(text, kFloor);
}

int getIFCDoorStyleConstructionType(const AString& text) {
    constexpr int kUserDefined = 8, kNotDefined = 9;
    return text.empty() || namesMatch(text, "NOTDEFINED") ? kNotDefined
                                                          : getDoorStyleConstructionName.parse(text, kUserDefined);
}
