// Enumerations that entity constructors take. The values start at 1, and have the same order as the literals in
// module/toolkit/LiteralTables.h.
#pragma once

// clang-format off
struct IFCElementComposition { enum Enum : int { Complex = 1, Element, Partial }; };

struct IFCFootingType { enum Enum : int { FootingBeam = 1, PadFooting, PileCap, StripFooting, UserDefined, NotDefined }; };

struct IFCCoveringType {
    enum Enum : int {
        Ceiling = 1, Flooring, Cladding, Roofing, Insulation, Membrane, Sleeving, Wrapping, UserDefined, NotDefined
    };
};

struct IFCSpaceBoundaryType { enum Enum : int { Physical = 1, Virtual, NotDefined }; };

struct FlowDirection { enum Enum : int { Source = 1, Sink, SourceAndSink, NotDefined }; };

// The part of a wall's axis at which the wall meets another.
struct IFCConnectedWallDataLocation { enum Enum : int { AtPath = 1, AtStart, AtEnd, NotDefined }; };

// The kind of objects that a relationship assigns. None leaves the attribute unset.
struct IFCObjectType {
    enum Enum : int { Product = 1, Process, Control, Resource, Actor, Group, Project, NotDefined, None };
};

// The direction in which a wall's or slab's layers follow one another.
struct IFCLayerSetDirection { enum Enum : int { Axis1 = 1, Axis2, Axis3 }; };

// How an object may be accessed, according to its owner history.
struct IFCState { enum Enum : int { ReadWrite = 1, ReadOnly, Locked, ReadWriteLocked, ReadOnlyLocked }; };

struct IFCChangeAction { enum Enum : int { NoChange = 1, Modified, Added, Deleted, ModifiedAdded, ModifiedDeleted }; };

// The purpose of an address. None leaves the attribute unset.
struct IFCAddressType { enum Enum : int { Office = 1, Site, Home, DistributionPoint, UserDefined, None }; };

struct IFCUnitsType {
    enum Enum : int {
        AbsorbedDose = 1, AmountOfSubstance, Area, DoseEquivalent, ElectricCapacitance, ElectricCharge,
        ElectricConductance, ElectricCurrent, ElectricResistance, ElectricVoltage, Energy, Force, Frequency,
        Illuminance, Inductance, Length, LuminousFlux, LuminousIntensity, MagneticFluxDensity, MagneticFlux, Mass,
        PlaneAngle, Power, Pressure, Radioactivity, SolidAngle, ThermodynamicTemperature, Time, Volume, UserDefined
    };
};

struct IFCUnitsPrefix {
    enum Enum : int {
        Exa = 1, Peta, Tera, Giga, Mega, Kilo, Hecto, Deca, Deci, Centi, Milli, Micro, Nano, Pico, Femto, Atto, None
    };
};

struct IFCUnitsName {
    enum Enum : int {
        Ampere = 1, Becquerel, Candela, Coulomb, CubicMetre, DegreeCelsius, Farad, Gram, Gray, Henry, Hertz, Joule,
        Kelvin, Lumen, Lux, Metre, Mole, Newton, Ohm, Pascal, Radian, Second, Siemens, Sievert, SquareMetre,
        Steradian, Tesla, Volt, Watt, Weber
    };
};

struct IFCProfileType { enum Enum : int { Curve = 1, Area }; };

// How a segment of a curve continues into the next one.
struct IFCTransitionCode {
    enum Enum : int { Discontinuous = 1, Continuous, ContSameGradient, ContSameGradientSameCurvature };
};

// Which trims of a curve take precedence if it has both points and parameters.
struct IFCTrimmingPreference { enum Enum : int { Cartesian = 1, Parameter, Unspecified }; };

struct IFCBooleanOperator { enum Enum : int { Union = 1, Intersection, Difference }; };

// The view that a representation context is meant for.
struct IFCGeometricProjection {
    enum Enum : int {
        GraphView = 1, SketchView, ModelView, PlanView, ReflectedPlanView, SectionView, ElevationView, UserDefined,
        NotDefined
    };
};

struct IFCSurfaceSide { enum Enum : int { Positive = 1, Negative, Both }; };

struct IFCReflectanceMethod {
    enum Enum : int { Blinn = 1, Flat, Glass, Matt, Metal, Mirror, Phong, Plastic, Strauss, NotDefined };
};

// The writing direction of a text.
struct IFCTextPath { enum Enum : int { Left = 1, Right, Up, Down }; };

struct IFCDoorStyleOperation {
    enum Enum : int {
        SingleSwingLeft = 1, SingleSwingRight, DoubleDoorSingleSwing, DoubleDoorSingleSwingOppositeLeft,
        DoubleDoorSingleSwingOppositeRight, DoubleSwingLeft, DoubleSwingRight, DoubleDoorDoubleSwing, SlidingToLeft,
        SlidingToRight, DoubleDoorSliding, FoldingToLeft, FoldingToRight, DoubleDoorFolding, Revolving, RollingUp,
        UserDefined, NotDefined
    };
};

struct IFCWindowStyleOperation {
    enum Enum : int {
        SinglePanel = 1, DoublePanelVertical, DoublePanelHorizontal, TriplePanelVertical, TriplePanelBottom,
        TriplePanelTop, TriplePanelLeft, TriplePanelRight, TriplePanelHorizontal, UserDefined, NotDefined
    };
};
