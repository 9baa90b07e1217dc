// How an element's body came about: what it was made as, and what changed it afterwards. Who writes the element for
// another program decides by this whether it is still an extrusion with holes.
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
        Base,            // the body itself
        JoinEnd,         // the end of a wall that was cut to fit others
        JoinToRoof,      // the top or foot of a wall, where it ends at a roof or floor
        SketchCutout,    // a hole drawn as a sketch
        WallCutout,      // the hole for a door or a window
        RectOpening,     // a rectangular hole in a wall
        CutPair,         // a body taken out of this one
        Groove,          // along a wall's side
    };
    Kind kind = Base;
    ElementId elementId;    // whose doing it is

    friend bool operator==(const GeomStep&, const GeomStep&) = default;
};

// The faces of the element's solid that a step made and that are still there.
std::vector<const Face*> getFacesOfStep(const Element& element, const GeomStep& step);
std::vector<const Face*> getFacesOfStep(const Geometry& solid, const GeomStep& step);

enum class GStepType { Import = 1, Body = 2, Shape = 3, Cuts = 4, Sweeps = 5, SplitEdges = 6 };

class GeomStepList {
public:
    void add(GeomStep step);    // into the list where its kind belongs
    std::span<const GeomStep> getGList(GStepType type) const& { return lists_[static_cast<int>(type) - 1]; }
    // Elements hand out a new record each time: a look into it would outlive it in `for (… :
    // wall.getGeomSteps().getGList(…))`.
    std::vector<GeomStep> getGList(GStepType type) && { return std::move(lists_[static_cast<int>(type) - 1]); }

private:
    std::array<std::vector<GeomStep>, 6> lists_;
};

// An element's body as an extrusion.
struct ExtrusionHelper {
    std::vector<CurveLoop> profileLoops;    // closed, where the profile lies
    ElementId sketchId;                     // where they are drawn, or -1
    XYZ direction{0, 0, 1};
    double ends[2] = {0, 0};    // along the direction, from the profile
    // A line in the profile's plane. Its vector product with the x or the y axis, whichever it is farther away from,
    // is the plane's normal; null where no line is like that.
    std::unique_ptr<GLine> referenceCurve;

    double getLength() const { return ends[1] - ends[0]; }
};
