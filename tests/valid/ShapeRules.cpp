/*
 * Checks the geometry: whether representations contain what their type promises, whether
 * directions and axes are usable, and whether curves, profiles and shells close. checkShapes runs
 * four checks that don't depend on each other and add their faults to the CheckedFile. They read
 * points and directions through vectorOf, which turns both 2D and 3D ones into three numbers. For
 * curves, endsOf reduces a curve to its two ends, calling itself for the segments of composite
 * curves, and isOpen compares these ends. Shells are judged by counting edges instead.
 */
#include <algorithm>
#include <array>
#include <cmath>
#include <optional>

#include "tests/valid/Rules.h"

namespace valid {
namespace {

using Vector3 = std::array<double, 3>;

// Missing numbers become 0, so a 2D point lies in the plane z = 0. Without the resize, the reads
// below could run past the end of the vector.
Vector3 vectorOf(const Entity& entity, const char* attribute = "Coordinates") {
    std::vector<double> numbers = entity.numbers(attribute);
    numbers.resize(3);    // checkAttributes reports points that have more
    return {numbers[0], numbers[1], numbers[2]};
}
double length(const Vector3& v) { return std::hypot(v[0], v[1], v[2]); }
Vector3 cross(const Vector3& a, const Vector3& b) {
    return {a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]};
}
double distance(const Vector3& a, const Vector3& b) { return std::hypot(a[0] - b[0], a[1] - b[1], a[2] - b[2]); }

struct RepresentationType {
    std::string_view name;
    std::vector<const char*> itemTypes;
};

// An item fits a row if it is of one of the row's types. Some of these are abstract, such as
// IfcSweptAreaSolid, and stand for their subtypes: an IfcExtrudedAreaSolid fits SweptSolid, an
// IfcBooleanClippingResult doesn't.
const RepresentationType kRepresentationTypes[] = {
    {"Curve2D", {"IfcCurve"}},
    {"Annotation2D",
     {"IfcPoint", "IfcCurve", "IfcGeometricCurveSet", "IfcAnnotationFillArea", "IfcDefinedSymbol", "IfcTextLiteral",
      "IfcDraughtingCallout"}},
    {"GeometricSet", {"IfcGeometricSet", "IfcPoint", "IfcCurve", "IfcSurface"}},
    {"GeometricCurveSet", {"IfcGeometricSet", "IfcPoint", "IfcCurve"}},
    {"SurfaceModel",
     {"IfcShellBasedSurfaceModel", "IfcFaceBasedSurfaceModel", "IfcFacetedBrep", "IfcFacetedBrepWithVoids"}},
    {"SolidModel", {"IfcSolidModel"}},
    {"SweptSolid", {"IfcSweptAreaSolid"}},
    {"CSG", {"IfcBooleanResult"}},
    {"Clipping", {"IfcBooleanClippingResult"}},
    {"AdvancedSweptSolid", {"IfcSurfaceCurveSweptAreaSolid", "IfcSweptDiskSolid"}},
    {"Brep", {"IfcFacetedBrep", "IfcFacetedBrepWithVoids"}},
    {"BoundingBox", {"IfcBoundingBox"}},
    {"MappedRepresentation", {"IfcMappedItem"}},
};

void checkRepresentations(CheckedFile& file) {
    // A shape can be used by a product's representation, by a map that mapped items repeat, or by
    // a shape aspect. The loops below merge the last two into this map; otherwise shapes used only
    // in these ways would be reported as unused.
    auto owners = file.findReferrers("IfcProductRepresentation", "Representations");
    for (const auto& [shape, maps] : file.findReferrers("IfcRepresentationMap", "MappedRepresentation"))
        owners[shape].insert(owners[shape].end(), maps.begin(), maps.end());
    for (const auto& [shape, aspects] : file.findReferrers("IfcShapeAspect", "ShapeRepresentations"))
        owners[shape].insert(owners[shape].end(), aspects.begin(), aspects.end());
    for (const Entity& shape : file.all("IfcShapeRepresentation")) {
        if (!owners.contains(shape)) file.report(shape, "isn't used by anything");
        const std::string_view type = shape.text("RepresentationType");
        if (type.empty()) file.report(shape, "has no type");
        // A type without a row, including the empty one reported above, says nothing here about
        // its items, so they aren't checked.
        const auto row = std::ranges::find(kRepresentationTypes, type, &RepresentationType::name);
        if (row == std::end(kRepresentationTypes)) continue;
        for (const Entity& item : shape.entities("Items"))
            if (std::ranges::none_of(row->itemTypes, [&](const char* itemType) { return item.is(itemType); }))
                file.report(shape, "is a " + std::string(type) + ", but contains " + item.describe());
    }
    // The coordinates of a shape are relative to the product's placement.
    for (const Entity& product : file.all("IfcProduct"))
        if (product.get("Representation").isSet() && !product.get("ObjectPlacement").isSet())
            file.report(product, "has a shape, but no placement");
}

void checkDirections(CheckedFile& file) {
    for (const Entity& direction : file.all("IfcDirection"))
        if (length(vectorOf(direction, "DirectionRatios")) < 1e-9) file.report(direction, "has no length");
    for (const Entity& placement : file.all("IfcAxis2Placement3D")) {
        const Entity axis = placement.entity("Axis"), x = placement.entity("RefDirection");
        // Both axes may be left out together, in which case the defaults apply.
        if (bool(axis) != bool(x)) file.report(placement, "has only one of its two axes");
        if (!axis || !x) continue;
        const Vector3 a = vectorOf(axis, "DirectionRatios"), b = vectorOf(x, "DirectionRatios");
        // The cross product is as long as both lengths times the sine of the angle, so the sine is
        // tested, whatever the lengths. (0, 0, 1) and (0, 0, -2) give 0 and are reported. If an
        // axis has no length, both sides are 0 and nothing is added to the fault reported above.
        if (length(cross(a, b)) < 1e-9 * length(a) * length(b)) file.report(placement, "has parallel axes");
    }
    for (const Entity& solid : file.all("IfcExtrudedAreaSolid")) {
        const Vector3 direction = vectorOf(solid.entity("ExtrudedDirection"), "DirectionRatios");
        // The profile lies in the solid's xy plane, so the direction needs a z component. (1, 0,
        // 0) is reported, while the oblique (0, 1, 1) passes.
        if (std::abs(direction[2]) < 1e-9 * length(direction))
            file.report(solid, "is extruded parallel to its profile");
    }
}

// --- curves ----------------------------------------------------------------------------------------------------------

struct Ends {
    // Ordered along the curve, so a reversed segment needs them swapped.
    Vector3 from, to;
};

// Returns the ends of a polyline, or of a trimmed or composite curve. Returns nothing for other curves, and if the ends
// are given only by parameters.
std::optional<Ends> endsOf(const Entity& curve) {
    if (curve.is("IfcPolyline")) {
        const std::vector<Entity> points = curve.entities("Points");
        if (points.size() < 2) return {};
        return Ends{vectorOf(points.front()), vectorOf(points.back())};
    }
    if (curve.is("IfcTrimmedCurve")) {
        const auto findTrimPoint = [&](const char* attribute) {
            const std::vector<Entity> points = curve.entities(attribute);
            // No points means that this end is given only by a parameter.
            return points.empty() ? std::nullopt : std::optional(vectorOf(points[0]));
        };
        const auto first = findTrimPoint("Trim1"), second = findTrimPoint("Trim2");
        if (!first || !second) return {};
        return Ends{*first, *second};    // in this order even if the curve runs against its basis curve
    }
    if (!curve.is("IfcCompositeCurve")) return {};
    const std::vector<Entity> segments = curve.entities("Segments");
    if (segments.empty()) return {};
    // A segment whose SameSense is false runs against its parent curve: if the parent goes from A
    // to B, the segment goes from B to A. A parent may itself be a composite curve, which the
    // recursion resolves.
    const auto endsOfSegment = [](const Entity& segment) {
        auto ends = endsOf(segment.entity("ParentCurve"));
        if (ends && !segment.get("SameSense").asLogical()) std::swap(ends->from, ends->to);
        return ends;
    };
    // Only the outer ends matter here; whether neighbouring segments meet isn't compared. If
    // either outer segment has unknown ends, so has the whole curve.
    const auto first = endsOfSegment(segments.front()), last = endsOfSegment(segments.back());
    return first && last ? std::optional(Ends{first->from, last->to}) : std::nullopt;
}

bool isOpen(const std::optional<Ends>& ends) {
    return ends && distance(ends->from, ends->to) > 1e-6 * (1 + length(ends->from));
}

void checkCurves(CheckedFile& file) {
    for (const Entity& curve : file.all("IfcCompositeCurve")) {
        const std::vector<Entity> segments = curve.entities("Segments");
        if (segments.empty()) continue;
        const auto numBreaks =
            std::ranges::count_if(segments, [](const Entity& s) { return s.literal("Transition") == "DISCONTINUOUS"; });
        const bool endsWithBreak = segments.back().literal("Transition") == "DISCONTINUOUS";
        // Only the last segment may have a break, and the bool counts as 0 or 1. A break in the
        // middle alone gives 1 against 0, one in the middle and one at the end 2 against 1; both
        // are reported. A break at the end alone gives 1 against 1.
        if (numBreaks != endsWithBreak) file.report(curve, "is interrupted");
        // Any other transition on the last segment promises that it leads back to the first. A
        // curve that declares itself open although its ends meet isn't reported.
        if (isOpen(endsOf(curve)) && !endsWithBreak) file.report(curve, "is open, but declared as closed");
    }
    for (const Entity& profile : file.all("IfcArbitraryClosedProfileDef")) {
        // Holes must meet the same conditions as the outer curve.
        std::vector<Entity> outlines = profile.entities("InnerCurves");
        outlines.push_back(profile.entity("OuterCurve"));
        for (const Entity& outline : outlines) {
            if (isOpen(endsOf(outline))) file.report(profile, "isn't closed");
            // Outlines without points of their own, such as composite curves, aren't tested. The
            // first point stands for the others, and its raw numbers are counted because vectorOf
            // would always give three.
            const std::vector<Entity> points = outline.entities("Points");
            if (!points.empty() && points[0].numbers("Coordinates").size() != 2)
                file.report(profile, "isn't two-dimensional");
        }
    }
}

// --- solids ----------------------------------------------------------------------------------------------------------

// In a closed shell, each edge is used equally often in both directions. Edges are compared by their coordinates,
// because some programs repeat points instead of sharing them.
void checkShells(CheckedFile& file) {
    for (const Entity& shell : file.all("IfcClosedShell")) {
        // The key holds the two ends in ascending order; the value is the number of uses in that
        // direction minus those in the other. Where two faces with matching orientation meet, one
        // adds 1 and the other subtracts 1, which leaves 0.
        std::map<std::pair<Vector3, Vector3>, int> edgeBalance;
        for (const Entity& face : shell.entities("CfsFaces"))
            for (const Entity& bound : face.entities("Bounds")) {
                std::vector<Entity> points = bound.entity("Bound").entities("Polygon");
                // The bound is then used against the order of its polygon; without reversing, its
                // edges would count in the wrong direction.
                if (!bound.get("Orientation").asLogical()) std::ranges::reverse(points);
                for (std::size_t i = 0; i < points.size(); ++i) {
                    // The modulo joins the last point to the first: with four points, i = 3 gives
                    // the edge from 3 to 0.
                    const Vector3 from = vectorOf(points[i]), to = vectorOf(points[(i + 1) % points.size()]);
                    // Arrays compare number by number without a tolerance, so repeated points must
                    // have exactly equal coordinates to form the same edge.
                    if (from < to) ++edgeBalance[{from, to}];
                    else --edgeBalance[{to, from}];
                }
            }
        // An edge is off balance next to a gap or between faces that are oriented differently. A
        // cube that lacks one face has 4 open edges out of 12.
        const auto openEdgeCount =
            std::ranges::count_if(edgeBalance, [](const auto& edge) { return edge.second != 0; });
        if (openEdgeCount)
            file.report(shell, "isn't closed: " + std::to_string(openEdgeCount) + " of its " +
                                   std::to_string(edgeBalance.size()) + " edges are open");
    }
}

}    // namespace

void checkShapes(CheckedFile& file) {
    checkRepresentations(file);
    checkDirections(file);
    checkCurves(file);
    checkShells(file);
}

}    // namespace valid
