#include "host/elements/annotation/Dimensions.h"

#include "host/elements/sketch/DatumPlane.h"
#include "host/geometry/solids/Geometry.h"

DimensionStyle::~DimensionStyle() = default;
Alignment::~Alignment() = default;

// --- references ------------------------------------------------------------------------------------------

static const Face* findFace(const ADocument& document, const GeomRef& ref) {
    const Element* element = document.getElement(ref.elementId);
    const Geometry* solid = element && ref.edgeId < 0 ? element->getGeometry() : nullptr;
    return solid ? solid->getFaceById(ref.faceId) : nullptr;
}

static std::optional<Plane> findPlane(const ADocument& document, const GeomRef& ref) {
    if (const auto* datum = document.getElementAs<DatumPlane>(ref.elementId)) return datum->getPlane();
    const Face* face = findFace(document, ref);
    return face && face->isPlanar() ? std::optional(face->getPlane()) : std::nullopt;
}

static std::unique_ptr<GCurve> findProjectedCurve(const ADocument& document, const GeomRef& ref, const Plane& plane) {
    const std::unique_ptr<GCurve> curve = getReferencedCurve(document, ref);
    return curve ? projectCurveOnToPlane(*curve, plane) : nullptr;
}

Err getReferencedLine(const ADocument& document, const GeomRef& ref, const Plane& plane, GLine& line) {
    std::unique_ptr<GLine> intersection;
    const std::unique_ptr<GCurve> curve = findProjectedCurve(document, ref, plane);
    const std::optional<Plane> referencedPlane = curve ? std::nullopt : findPlane(document, ref);
    if (referencedPlane && intersect2Planes(plane, *referencedPlane, intersection)) return 1;
    const auto* found = curve ? dynamic_cast<const GLine*>(curve.get()) : intersection.get();
    if (!found) return 1;
    line = GLine(false, found->getOrigin(), found->getDirection());
    return 0;
}

Err getReferencedArc(const ADocument& document, const GeomRef& ref, const Plane& plane, GArc& arc) {
    const std::unique_ptr<GCurve> curve = findProjectedCurve(document, ref, plane);
    if (const auto* found = dynamic_cast<const GArc*>(curve.get())) {
        arc = *found;
        return 0;
    }
    const Face* face = curve ? nullptr : findFace(document, ref);
    const auto* cylinder = face ? dynamic_cast<const CylSurf*>(&face->getSurface()) : nullptr;
    if (!cylinder || !vecsAreParallel(cylinder->getAxis(), plane.getNorm())) return 1;
    arc = GArc(plane.projectPntToPlane(cylinder->getCenter()), cylinder->getRadius(), plane.getXVec(), plane.getYVec());
    return 0;
}

// --- measures --------------------------------------------------------------------------------------------

namespace {

using Refs = std::span<const GeomRef>;

Err getReferencedLines(const Dimension& dimension, Refs refs, std::vector<GLine>& lines) {
    for (const GeomRef& ref : refs) {
        GLine line({}, {1, 0, 0});
        if (Err err = getReferencedLine(*dimension.getDocument(), ref, dimension.getPlane(), line)) return err;
        lines.push_back(line);
    }
    return 0;
}

Err measureLength(const Dimension& dimension, double& length) {
    std::vector<GLine> lines;
    if (Err err = getReferencedLines(dimension, dimension.getRefs(), lines)) return err;
    const XYZ& axis = dimension.getPlane().getXVec();
    for (const GLine& line : lines)
        if (!vecsAreOrthogonal(line.getDirection(), axis)) return 1;
    if (lines.size() < 2) return 1;
    length = std::abs(vecDot(lines.back().getOrigin() - lines.front().getOrigin(), axis));
    return 0;
}

// Measures the angle between two lines. They form four angles, of which the one around the dimension's position counts.
Err measureAngle(const Dimension& dimension, double& angle) {
    std::vector<GLine> lines;
    if (Err err = getReferencedLines(dimension, dimension.getRefs(), lines)) return err;
    XYZ corner;
    if (lines.size() != 2) return 1;
    if (Err err = lineXline(lines[0], lines[1], corner)) return err;
    XYZ a = lines[0].getDirection(), b = lines[1].getDirection();
    const XYZ cornerToPosition = dimension.getPosition() - corner, normal = vecCross(a, b);
    if (vecDot(vecCross(cornerToPosition, b), normal) < 0) a = -a;
    if (vecDot(vecCross(lines[0].getDirection(), cornerToPosition), normal) < 0) b = -b;
    angle = std::atan2(vecLength(vecCross(a, b)), vecDot(a, b));
    return 0;
}

Err findMeasuredArc(const Dimension& dimension, GArc& arc) {
    return dimension.getRefs().empty()
               ? Err(1)
               : getReferencedArc(*dimension.getDocument(), dimension.getRefs()[0], dimension.getPlane(), arc);
}

// Returns where the line crosses the arc, as a normalized parameter of the arc. If it crosses twice, the crossing
// nearer to `position` counts.
Err findCrossing(const GArc& arc, const GLine& line, const XYZ& position, double& parameter) {
    std::vector<double> arcParameters, lineParameters;
    if (intersectCurves(arc, line, arcParameters, lineParameters) != CurveMeeting::Point) return 1;
    parameter = *std::ranges::min_element(
        arcParameters, {}, [&](double candidate) { return vecDist(arc.evaluate(candidate, true).point, position); });
    return 0;
}

Err measureArc(const Dimension& dimension, double& length) {
    GArc arc({}, 1, {1, 0, 0}, {0, 1, 0});
    std::vector<GLine> lines;
    if (Err err = findMeasuredArc(dimension, arc)) return err;
    if (Err err = getReferencedLines(dimension, Refs(dimension.getRefs()).subspan(1), lines)) return err;
    double parameters[2];
    if (lines.size() != 2) return 1;
    for (int i = 0; i < 2; ++i)
        if (Err err = findCrossing(arc, lines[i], dimension.getPosition(), parameters[i])) return err;
    double fraction = std::abs(parameters[1] - parameters[0]);
    if (!arc.isBound()) fraction = std::min(fraction, 1 - fraction);
    length = fraction * arc.approxLength();
    return 0;
}

}    // namespace

Err getMeasure(const Dimension& dimension, double& measure) {
    switch (dimension.getKind()) {
        case Dimension::Linear: return measureLength(dimension, measure);
        case Dimension::Angular: return measureAngle(dimension, measure);
        case Dimension::ArcLength: return measureArc(dimension, measure);
        case Dimension::Radial: break;
    }
    GArc arc({}, 1, {1, 0, 0}, {0, 1, 0});
    if (Err err = findMeasuredArc(dimension, arc)) return err;
    measure = arc.getRadius();
    return 0;
}

// --- alignments ------------------------------------------------------------------------------------------

Alignment::Alignment(ElementId view, const GeomRef& first, const GeomRef& second) : refs_{first, second} {
    setOwnerDBView(view);
}

void Alignment::listParents(std::vector<ElementId>& parents) const {
    Element::listParents(parents);
    for (const GeomRef& ref : refs_) parents.push_back(ref.elementId);
}

bool refsMatch(const ADocument& document, const GeomRef& first, const GeomRef& second, const Plane* plane) {
    if (!plane) {
        const std::optional<Plane> a = findPlane(document, first), b = findPlane(document, second);
        return a && b && a->isParallelTo(*b) && std::abs(a->signedDistance(b->getOrigin())) <= kVertexTolerance;
    }
    GLine a({}, {1, 0, 0}), b = a;
    if (getReferencedLine(document, first, *plane, a) || getReferencedLine(document, second, *plane, b)) return false;
    return vecsAreParallel(a.getDirection(), b.getDirection()) &&
           vecLength(vecCross(b.getOrigin() - a.getOrigin(), a.getDirection())) <= kVertexTolerance;
}
