// The steps in which an element's body was made: its original shape, and what changed it afterwards. Exports use them
// to decide how the body can be written, for example as an extrusion.
#pragma once

#include <array>
#include <span>

#include "host/base/ElementId.h"
#include "host/geometry/curves/CurveLoop.h"

class Element;
class Face;
class Geometry;

struct GeomStep {
    enum Kind {
        Base,               // the body itself
        JoinEnd,            // the end of a wall that was cut to fit others
        TrimAtSlab,         // the top or foot of a wall, where it ends at a roof, floor or ceiling
        SketchCutout,       // an opening drawn as a sketch
        ComponentCutout,    // the opening for a component, such as a door
        RectOpening,        // a rectangular opening in a wall
        BodyCutout,         // a body that is subtracted
        Groove,             // along a side of a wall
    };
    Kind kind = Base;
    ElementId elementId;    // the element that causes the step; -1 if a wall's end was imported

    friend bool operator==(const GeomStep&, const GeomStep&) = default;
};

// Returns the remaining faces that the step's element made in a solid, whatever the kind of the step.
std::vector<const Face*> getFacesOfStep(const Element& element, const GeomStep& step);
std::vector<const Face*> getFacesOfStep(const Geometry& solid, const GeomStep& step);

// The lists of a GeomStepList. Body has the steps Base and JoinEnd, Shape has TrimAtSlab and SketchCutout, Sweeps has
// Groove, and Cuts has the others. Import and SplitEdges are always empty.
enum class GStepType { Import = 1, Body = 2, Shape = 3, Cuts = 4, Sweeps = 5, SplitEdges = 6 };

class GeomStepList {
public:
    void add(GeomStep step);    // to the list for its kind
    std::span<const GeomStep> getGList(GStepType type) const& { return lists_[static_cast<int>(type) - 1]; }
    // Returns a list instead of a span, which would outlive the temporary GeomStepList in
    // `for (… : wall.getGeomSteps().getGList(…))`.
    std::vector<GeomStep> getGList(GStepType type) && { return std::move(lists_[static_cast<int>(type) - 1]); }

private:
    std::array<std::vector<GeomStep>, 6> lists_;
};

// An element's body as an extrusion.
struct ExtrusionHelper {
    std::vector<CurveLoop> profileLoops;    // closed and coplanar
    ElementId sketchId;                     // the sketch with the loops, or -1
    XYZ direction{0, 0, 1};
    double ends[2] = {0, 0};    // along the direction, from the profile

    double getLength() const { return ends[1] - ends[0]; }
};
