// Small records that the export utilities hand over.
#pragma once

#include <algorithm>

#include "IFCEnumerations.h"
#include "IFCLabel.h"
#include "host/document/model/ParameterValue.h"

struct ParamDef;

// From one height to another, in feet above the ground.
class IFCRange {
public:
    IFCRange() = default;
    IFCRange(double start, double end) : ends_{start, end} {}

    double getStart() const { return ends_[0]; }
    double getEnd() const { return ends_[1]; }
    void setStart(double start) { ends_[0] = start; }
    void setEnd(double end) { ends_[1] = end; }
    double* asDoublePtr() { return ends_; }    // both, to read and write
    IFCRange* __cloneForAPIOnly() const { return new IFCRange(*this); }

private:
    double ends_[2] = {};
};

struct IFCProductNames {
    IFCLabel name, description, objectType, tag;
};

// What the host says of an element, as a property.
struct IFCOwnProperty {
    AString propertySet;
    const ParamDef* definition = nullptr;    // what it is called there, and of which type it is
    ParameterValue value;
};

// A wall that another one is joined with.
struct IFCConnectedWallData {
    ElementId elementId;
    IFCConnectedWallDataLocation::Enum location = IFCConnectedWallDataLocation::NotDefined;

    ElementId getElementId() const { return elementId; }
    IFCConnectedWallDataLocation::Enum getLocation() const { return location; }
    IFCConnectedWallData* __cloneForAPIOnly() const { return new IFCConnectedWallData(*this); }
};

// Two walls that have to do with each other. It doesn't matter which is named first.
struct IFCWallWall {
    IFCWallWall(ElementId one, ElementId other) : first(std::min(one, other)), second(std::max(one, other)) {}
    auto operator<=>(const IFCWallWall&) const = default;

    ElementId first, second;
};
