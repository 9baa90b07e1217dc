// Tables of the IFC2x3 enumeration literals that callers choose by number. A table is called like a function:
//
//   {"UnitType", getUnitTypeLiteral(IFCUnitsType::Length)}    // LengthUNIT
//
// Literals are numbered from 1. An empty literal leaves its attribute unset. A number outside the table does the same,
// and logs a warning. The toolkit ignores case and underscores in literals.
//
// Texts from users are converted to numbers:
//
//   getWindowPanelPositionName.parse("Left", kNotDefined)     // 1
#pragma once

#include <initializer_list>

#include "IFCEnumerations.h"
#include "host/base/AString.h"
#include "host/base/Diagnostics.h"
#include "module/toolkit/NameMatching.h"

// An enumeration literal, or an empty text. The text is valid as long as the module is loaded.
struct IFCLiteral {
    const char* text = "";

    operator AString() const { return text; }
};

// `Choice` is the enumeration that callers use, or int.
template <class Choice>
class LiteralTable {
public:
    constexpr LiteralTable(const char* name, std::initializer_list<const char*> literals) : name_(name) {
        for (const char* literal : literals) literals_[++last_] = literal;
    }

    IFCLiteral operator()(int number) const {
        if (number >= 1 && number <= last_) return {literals_[number]};
        dbgWarn("IFC: There is no %s with the number %d.", name_, number);
        return {};
    }

    // Returns the number of a literal, ignoring case, spaces and underscores in the text, or `otherwise` if the table
    // has no such literal. The last literal isn't recognised, as it means "none" in most tables.
    Choice parse(const AString& text, Choice otherwise) const {
        for (int number = 1; number < last_; ++number) {
            if (namesMatch(text, literals_[number])) return static_cast<Choice>(number);
        }
        return otherwise;
    }

    constexpr int size() const { return last_; }

private:
    const char* name_;
    const char* literals_[32] = {};
    int last_ = 0;
};

// --- products and their types ----------------------------------------------------------------------------------
// clang-format off
inline constexpr LiteralTable<IFCElementComposition::Enum> getElementCompositionLiteral{
    "element composition", {"COMPLEX", "ELEMENT", "PARTIAL"}};

inline constexpr LiteralTable<int> getRoofTypeLiteral{
    "roof type",
    {"FLAT_ROOF", "SHED_ROOF", "GABLE_ROOF", "HIP_ROOF", "HIPPED_GABLE_ROOF", "GAMBREL_ROOF", "MANSARD_ROOF",
     "BARREL_ROOF", "RAINBOW_ROOF", "BUTTERFLY_ROOF", "PAVILION_ROOF", "DOME_ROOF", "FREEFORM", "NOTDEFINED"}};

inline constexpr LiteralTable<int> getSlabTypeLiteral{
    "slab type", {"FLOOR", "ROOF", "LANDING", "BASESLAB", "USERDEFINED", "NOTDEFINED"}};

inline constexpr LiteralTable<int> getRampTypeLiteral{
    "ramp type",
    {"STRAIGHT_RUN_RAMP", "TWO_STRAIGHT_RUN_RAMP", "QUARTER_TURN_RAMP", "TWO_QUARTER_TURN_RAMP", "HALF_TURN_RAMP",
     "SPIRAL_RAMP", "USERDEFINED", "NOTDEFINED"}};

inline constexpr LiteralTable<int> getStairTypeLiteral{
    "stair type",
    {"STRAIGHT_RUN_STAIR", "TWO_STRAIGHT_RUN_STAIR", "QUARTER_WINDING_STAIR", "QUARTER_TURN_STAIR",
     "HALF_WINDING_STAIR", "HALF_TURN_STAIR", "TWO_QUARTER_WINDING_STAIR", "TWO_QUARTER_TURN_STAIR",
     "THREE_QUARTER_WINDING_STAIR", "THREE_QUARTER_TURN_STAIR", "SPIRAL_STAIR", "DOUBLE_RETURN_STAIR",
     "CURVED_RUN_STAIR", "TWO_CURVED_RUN_STAIR", "USERDEFINED", "NOTDEFINED"}};

inline constexpr LiteralTable<IFCFootingType::Enum> getFootingTypeLiteral{
    "footing type", {"Footing_Beam", "Pad_Footing", "Pile_Cap", "Strip_Footing", "UserDefined", "NotDefined"}};

inline constexpr LiteralTable<IFCCoveringType::Enum> getCoveringTypeLiteral{
    "covering type",
    {"Ceiling", "Flooring", "Cladding", "Roofing", "Insulation", "Membrane", "Sleeving", "Wrapping", "UserDefined",
     "NotDefined"}};

inline constexpr LiteralTable<int> getReinforcingBarRoleLiteral{
    "bar role",
    {"MAIN", "SHEAR", "LIGATURE", "STUD", "PUNCHING", "EDGE", "RING", "USERDEFINED", "NOTDEFINED"}};

inline constexpr LiteralTable<FlowDirection::Enum> getFlowDirectionLiteral{
    "flow direction", {"SOURCE", "SINK", "SOURCEANDSINK", "NOTDEFINED"}};

inline constexpr LiteralTable<IFCDoorStyleOperation::Enum> getDoorStyleOperationLiteral{
    "door operation",
    {"SINGLE_SWING_LEFT", "SINGLE_SWING_RIGHT", "DOUBLE_DOOR_SINGLE_SWING", "DOUBLE_DOOR_SINGLE_SWING_OPPOSITE_LEFT",
     "DOUBLE_DOOR_SINGLE_SWING_OPPOSITE_RIGHT", "DOUBLE_SWING_LEFT", "DOUBLE_SWING_RIGHT", "DOUBLE_DOOR_DOUBLE_SWING",
     "SLIDING_TO_LEFT", "SLIDING_TO_RIGHT", "DOUBLE_DOOR_SLIDING", "FOLDING_TO_LEFT", "FOLDING_TO_RIGHT",
     "DOUBLE_DOOR_FOLDING", "REVOLVING", "ROLLINGUP", "USERDEFINED", "NOTDEFINED"}};

inline constexpr LiteralTable<IFCWindowStyleOperation::Enum> getWindowStyleOperationLiteral{
    "window operation",
    {"SinglePanel", "DoublePanelVertical", "DoublePanelHorizontal", "TriplePanelVertical", "TriplePanelBottom",
     "TriplePanelTop", "TriplePanelLeft", "TriplePanelRight", "TriplePanelHorizontal", "UserDefined", "NotDefined"}};

inline constexpr LiteralTable<int> getDoorStyleConstructionName{
    "door construction",
    {"ALUMINIUM", "HIGH_GRADE_STEEL", "STEEL", "WOOD", "ALUMINIUM_WOOD", "ALUMINIUM_PLASTIC", "PLASTIC", "USERDEFINED",
     "NOTDEFINED"}};

inline constexpr LiteralTable<int> getWindowStyleConstructionName{
    "window construction",
    {"ALUMINIUM", "HIGH_GRADE_STEEL", "STEEL", "WOOD", "ALUMINIUM_WOOD", "PLASTIC", "OTHER_CONSTRUCTION",
     "NOTDEFINED"}};

inline constexpr LiteralTable<int> getDoorPanelOperationName{
    "door panel operation",
    {"SWINGING", "DOUBLE_ACTING", "SLIDING", "FOLDING", "REVOLVING", "ROLLINGUP", "USERDEFINED", "NOTDEFINED"}};

inline constexpr LiteralTable<int> getDoorPanelPositionName{
    "door panel position", {"LEFT", "MIDDLE", "RIGHT", "NOTDEFINED"}};

inline constexpr LiteralTable<int> getWindowPanelOperationName{
    "window panel operation",
    {"SIDEHUNGRIGHTHAND", "SIDEHUNGLEFTHAND", "TILTANDTURNRIGHTHAND", "TILTANDTURNLEFTHAND", "TOPHUNG", "BOTTOMHUNG",
     "PIVOTHORIZONTAL", "PIVOTVERTICAL", "SLIDINGHORIZONTAL", "SLIDINGVERTICAL", "REMOVABLECASEMENT", "FIXEDCASEMENT",
     "OTHEROPERATION", "NOTDEFINED"}};

inline constexpr LiteralTable<int> getWindowPanelPositionName{
    "window panel position", {"LEFT", "MIDDLE", "RIGHT", "BOTTOM", "TOP", "NOTDEFINED"}};

inline IFCLiteral getInternalOrExternalLiteral(bool isExternal) { return {isExternal ? "EXTERNAL" : "INTERNAL"}; }

// --- relationships ---------------------------------------------------------------------------------------------
inline constexpr LiteralTable<IFCConnectedWallDataLocation::Enum> getConnectionTypeLiteral{
    "connection type", {"ATPATH", "ATSTART", "ATEND", "NOTDEFINED"}};

inline constexpr LiteralTable<IFCSpaceBoundaryType::Enum> getPhysicalOrVirtualLiteral{
    "space boundary type", {"PHYSICAL", "VIRTUAL", "NOTDEFINED"}};

// The kind of objects that a relationship assigns, not the attribute ObjectType.
inline constexpr LiteralTable<IFCObjectType::Enum> getObjectTypeLiteral{
    "object type", {"PRODUCT", "PROCESS", "CONTROL", "RESOURCE", "ACTOR", "GROUP", "PROJECT", "NOTDEFINED", ""}};

inline constexpr LiteralTable<IFCLayerSetDirection::Enum> getLayerSetDirectionLiteral{
    "layer set direction", {"AXIS1", "AXIS2", "AXIS3"}};

inline IFCLiteral getDirectionSenseLiteral(bool isPositive) { return {isPositive ? "POSITIVE" : "NEGATIVE"}; }

// --- the project's context -------------------------------------------------------------------------------------
inline constexpr LiteralTable<IFCUnitsType::Enum> getUnitTypeLiteral{
    "unit type",
    {"AbsorbedDoseUNIT", "AmountOfSubstanceUNIT", "AreaUNIT", "DoseEquivalentUNIT", "ElectricCapacitanceUNIT",
     "ElectricChargeUNIT", "ElectricConductanceUNIT", "ElectricCurrentUNIT", "ElectricResistanceUNIT",
     "ElectricVoltageUNIT", "EnergyUNIT", "ForceUNIT", "FrequencyUNIT", "IlluminanceUNIT", "InductanceUNIT",
     "LengthUNIT", "LuminousFluxUNIT", "LuminousIntensityUNIT", "MagneticFluxDensityUNIT", "MagneticFluxUNIT",
     "MassUNIT", "PlaneAngleUNIT", "PowerUNIT", "PressureUNIT", "RadioactivityUNIT", "SolidAngleUNIT",
     "ThermodynamicTemperatureUNIT", "TimeUNIT", "VolumeUNIT", "UserDefined"}};

inline constexpr LiteralTable<IFCUnitsPrefix::Enum> getSIPrefixLiteral{
    "SI prefix",
    {"Exa", "Peta", "Tera", "Giga", "Mega", "Kilo", "Hecto", "Deca", "Deci", "Centi", "Milli", "Micro", "Nano",
     "Pico", "Femto", "Atto", ""}};

inline constexpr LiteralTable<IFCUnitsName::Enum> getSIUnitNameLiteral{
    "SI unit",
    {"AMPERE", "BECQUEREL", "CANDELA", "COULOMB", "CUBIC_METRE", "DEGREE_CELSIUS", "FARAD", "GRAM", "GRAY", "HENRY",
     "HERTZ", "JOULE", "KELVIN", "LUMEN", "LUX", "METRE", "MOLE", "NEWTON", "OHM", "PASCAL", "RADIAN", "SECOND",
     "SIEMENS", "SIEVERT", "SQUARE_METRE", "STERADIAN", "TESLA", "VOLT", "WATT", "WEBER"}};

inline constexpr LiteralTable<IFCState::Enum> getStateLiteral{
    "state", {"READWRITE", "READONLY", "LOCKED", "READWRITELOCKED", "READONLYLOCKED"}};

inline constexpr LiteralTable<IFCChangeAction::Enum> getChangeActionLiteral{
    "change action", {"NOCHANGE", "MODIFIED", "ADDED", "DELETED", "MODIFIEDADDED", "MODIFIEDDELETED"}};

inline constexpr LiteralTable<IFCAddressType::Enum> getAddressTypeLiteral{
    "address type", {"Office", "Site", "Home", "DistributionPoint", "UserDefined", ""}};

inline constexpr LiteralTable<int> getOccupantTypeLiteral{
    "occupant type",
    {"ASSIGNEE", "ASSIGNOR", "LESSEE", "LESSOR", "LETTINGAGENT", "OWNER", "TENANT", "USERDEFINED", "NOTDEFINED"}};

// --- geometry and representations ------------------------------------------------------------------------------
inline constexpr LiteralTable<IFCProfileType::Enum> getProfileTypeLiteral{"profile type", {"CURVE", "AREA"}};

inline constexpr LiteralTable<IFCTransitionCode::Enum> getTransitionCodeLiteral{
    "transition", {"DISCONTINUOUS", "CONTINUOUS", "CONTSAMEGRADIENT", "CONTSAMEGRADIENTSAMECURVATURE"}};

inline constexpr LiteralTable<IFCTrimmingPreference::Enum> getTrimmingPreferenceLiteral{
    "trimming preference", {"CARTESIAN", "PARAMETER", "UNSPECIFIED"}};

inline constexpr LiteralTable<IFCBooleanOperator::Enum> getBooleanOperatorLiteral{
    "boolean operator", {"UNION", "INTERSECTION", "DIFFERENCE"}};

inline constexpr LiteralTable<IFCGeometricProjection::Enum> getTargetViewLiteral{
    "target view",
    {"Graph_View", "Sketch_View", "Model_View", "Plan_View", "Reflected_Plan_View", "Section_View", "Elevation_View",
     "UserDefined", "NotDefined"}};

// --- presentation ----------------------------------------------------------------------------------------------
inline constexpr LiteralTable<IFCTextPath::Enum> getTextPathLiteral{
    "text path", {"LEFT", "RIGHT", "UP", "DOWN"}};

inline constexpr LiteralTable<IFCSurfaceSide::Enum> getSurfaceSideLiteral{
    "surface side", {"POSITIVE", "NEGATIVE", "BOTH"}};

inline constexpr LiteralTable<IFCReflectanceMethod::Enum> getReflectanceMethodLiteral{
    "reflectance method",
    {"BLINN", "FLAT", "GLASS", "MATT", "METAL", "MIRROR", "PHONG", "PLASTIC", "STRAUSS", "NOTDEFINED"}};
// clang-format on

// --- numbers from texts of users and export tables -------------------------------------------------------------
// Unknown roof types become NOTDEFINED, and unknown slab types FLOOR. Users may omit "ROOF" from the type of a roof.
int getIFCRoofType(const AString& text);
int getIFCSlabType(const AString& text);
// Unknown constructions become USERDEFINED, and empty texts NOTDEFINED.
int getIFCDoorStyleConstructionType(const AString& text);

// Finds a literal even if users omit the word that most literals of the table end with: "SPIRAL" means SPIRAL_STAIR.
template <class Choice>
Choice parseWithOptionalEnding(const char* ending, const LiteralTable<Choice>& table, const AString& text,
                               Choice otherwise) {
    return table.parse(text, table.parse(text + ending, otherwise));
}
