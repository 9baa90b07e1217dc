// Small records used by the export utilities.
#pragma once

#include <algorithm>

#include "IFCEnumerations.h"
#include "IFCLabel.h"
#include "host/document/model/ParameterValue.h"

struct ParamDef;

// A range of heights in feet, above the document's origin unless stated otherwise.
class IFCRange {
public:
    IFCRange() = default;
    IFCRange(double start, double end) : ends_{start, end} {}

    double getStart() const { return ends_[0]; }
    double getEnd() const { return ends_[1]; }
    void setStart(double start) { ends_[0] = start; }
    void setEnd(double end) { ends_[1] = end; }
    double* asDoublePtr() { return ends_; }    // both ends, for reading and writing
    IFCRange* __cloneForAPIOnly() const { return new IFCRange(*this); }

private:
    double ends_[2] = {};
};

struct IFCProductNames {
    IFCLabel name, description, objectType, tag;
};

// A property for one of an element's common sets, such as Pset_WallCommon: a value that the host has itself, or one
// that a user has added.
struct IFCOwnProperty {
    AString propertySet;
    const ParamDef* definition = nullptr;    // the property's name and type
    ParameterValue value;
};

// A wall joined to another one.
struct IFCConnectedWallData {
    ElementId elementId;
    // Where this wall, not the other one, is joined: at its start, at its end, or in between.
    IFCConnectedWallDataLocation::Enum location = IFCConnectedWallDataLocation::NotDefined;

    ElementId getElementId() const { return elementId; }
    IFCConnectedWallDataLocation::Enum getLocation() const { return location; }
    IFCConnectedWallData* __cloneForAPIOnly() const { return new IFCConnectedWallData(*this); }
};

// An unordered pair of walls.
struct IFCWallWall {
    IFCWallWall(ElementId one, ElementId other) : first(std::min(one, other)), second(std::max(one, other)) {}
    auto operator<=>(const IFCWallWall&) const = default;

    ElementId first, second;
};
