#include "module/toolkit/EntityConstructors.h"

IFCAnyHandle IFCFileOwner::createSIUnit(IFCUnitsType::Enum unitType, IFCUnitsPrefix::Enum prefix, IFCUnitsName::Enum name) {
    return create("IfcSIUnit", {{"Prefix", getSIPrefixLiteral(prefix)},
                                {"Name", getSIUnitNameLiteral(name)},
                                {"UnitType", getUnitTypeLiteral(unitType)}});
}
