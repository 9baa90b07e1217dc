// What a document's users read and type their measures in. The host itself keeps feet and radians.
//
//   AUnits units = document.getAUnits();
//   units.setFormatOptions(UnitType::Length, FormatOptions(DisplayUnitType::Millimetre));
//   document.setAUnits(units);
#pragma once

#include <map>

enum class UnitType { Length = 0, Area = 1, Volume = 2, Angle = 3, Number = 4, Temperature = 13, HeatTransferCoefficient = 57 };

enum class DisplayUnitType {
    Metre = 0,
    Centimetre = 1,
    Millimetre = 2,
    Foot = 4,
    Inch = 5,
    SquareFoot = 11,
    SquareMetre = 12,
    CubicFoot = 13,
    CubicMetre = 14,
    Degree = 15,
    Fahrenheit = 56,
    Celsius = 57,
    Kelvin = 58,
    Rankine = 59,
    General = 100,    // a number as it is
};

struct FormatOptions {
    DisplayUnitType unit = DisplayUnitType::General;
    int formatCode = 0;
    double rounding = 0.001;

    FormatOptions() = default;
    explicit FormatOptions(DisplayUnitType unit);    // with the unit's usual format and rounding
    FormatOptions(DisplayUnitType unit, int formatCode, double rounding)
        : unit(unit), formatCode(formatCode), rounding(rounding) {}
    friend bool operator==(const FormatOptions&, const FormatOptions&) = default;
};

class AUnits {
public:
    AUnits();    // feet and square feet

    const FormatOptions& getFormatOptions(UnitType type) const;
    void setFormatOptions(UnitType type, const FormatOptions& options) { formats_[type] = options; }

    // Kelvin for those who read it, and else degrees Celsius: files know no others.
    DisplayUnitType getTemperatureOfFiles() const;

    // From feet, square feet, cubic feet, radians or kelvin to the unit, and back.
    static double getDisplayUnits(double value, DisplayUnitType unit);
    static double fromDisplayUnits(double value, DisplayUnitType unit);
    static double convertDisplayUnits(double value, DisplayUnitType from, DisplayUnitType to);

private:
    std::map<UnitType, FormatOptions> formats_;
};

inline constexpr double kFeetPerMetre = 1 / 0.3048;
