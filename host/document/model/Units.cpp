#include "host/document/model/Units.h"

#include <algorithm>
#include <iterator>

namespace {

struct UnitRow {
    DisplayUnitType unit;
    int formatCode;
    double rounding;
    double size;       // of one unit, in the host's own
    double zero;       // of the unit's scale, in the host's own
};

constexpr double kFoot = 0.3048;    // metres

constexpr UnitRow kUnits[] = {
    // unit                          code  rounding  size                         zero
    {DisplayUnitType::Metre,          1,   0.001,    1 / kFoot,                   0},
    {DisplayUnitType::Centimetre,   101,   0.1,      0.01 / kFoot,                0},
    {DisplayUnitType::Millimetre,   201,   1.0,      0.001 / kFoot,               0},
    {DisplayUnitType::Foot,         302,   1. / 768, 1,                           0},
    {DisplayUnitType::Inch,         601,   1. / 64,  1. / 12,                     0},
    {DisplayUnitType::SquareFoot,  1102,   0.001,    1,                           0},
    {DisplayUnitType::SquareMetre, 1201,   0.001,    1 / (kFoot * kFoot),         0},
    {DisplayUnitType::CubicFoot,   1302,   0.001,    1,                           0},
    {DisplayUnitType::CubicMetre,  1401,   0.001,    1 / (kFoot * kFoot * kFoot), 0},
    {DisplayUnitType::Degree,      1501,   0.01,     0.017453292519943295,        0},
    {DisplayUnitType::Fahrenheit,  5601,   1.0,      5. / 9,                      273.15 - 32 * 5. / 9},
    {DisplayUnitType::Celsius,     5701,   1.0,      1,                           273.15},
    {DisplayUnitType::Kelvin,      5801,   1.0,      1,                           0},
    {DisplayUnitType::Rankine,     5901,   1.0,      5. / 9,                      0},
    {DisplayUnitType::General,        0,   0.001,    1,                           0},
};

const UnitRow& rowOf(DisplayUnitType unit) {
    const auto row = std::find_if(std::begin(kUnits), std::end(kUnits), [unit](const UnitRow& r) { return r.unit == unit; });
    return row == std::end(kUnits) ? *std::prev(row) : *row;
}

}  // namespace

FormatOptions::FormatOptions(DisplayUnitType unit)
    : unit(unit), formatCode(rowOf(unit).formatCode), rounding(rowOf(unit).rounding) {}

AUnits::AUnits()
    : formats_{{UnitType::Length, FormatOptions(DisplayUnitType::Foot)},
               {UnitType::Area, FormatOptions(DisplayUnitType::SquareFoot)},
               {UnitType::Volume, FormatOptions(DisplayUnitType::CubicFoot)},
               {UnitType::Angle, FormatOptions(DisplayUnitType::Degree)},
               {UnitType::Temperature, FormatOptions(DisplayUnitType::Fahrenheit)}} {}

const FormatOptions& AUnits::getFormatOptions(UnitType type) const {
    static const FormatOptions plain(DisplayUnitType::General);
    const auto format = formats_.find(type);
    return format == formats_.end() ? plain : format->second;
}

DisplayUnitType AUnits::getTemperatureOfFiles() const {
    const DisplayUnitType shown = getFormatOptions(UnitType::Temperature).unit;
    return shown == DisplayUnitType::Kelvin ? shown : DisplayUnitType::Celsius;
}

double AUnits::getDisplayUnits(double value, DisplayUnitType unit) {
    return (value - rowOf(unit).zero) / rowOf(unit).size;
}

double AUnits::fromDisplayUnits(double value, DisplayUnitType unit) { return value * rowOf(unit).size + rowOf(unit).zero; }

double AUnits::convertDisplayUnits(double value, DisplayUnitType from, DisplayUnitType to) {
    return from == to ? value : getDisplayUnits(fromDisplayUnits(value, from), to);
}
