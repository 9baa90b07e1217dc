#include "host/elements/sketch/DrawnSize.h"

#include <algorithm>

#include "host/document/model/BuiltInParameters.h"
#include "host/elements/sketch/Sketch.h"

static XYZ getDirectionOfSize(const Plane& plane, DrawnSize::Kind kind) {
    const XYZ up(0, 0, 1), horizontal = vecCross(up, plane.getNorm());
    if (kind == DrawnSize::Height) return vecsAreOrthogonal(up, plane.getNorm()) ? up : XYZ();
    return vecLength(horizontal) > kTolerance ? vecNormalized(horizontal) : XYZ(1, 0, 0);
}

ElementId DrawnSize::getParameter(Kind kind) { return kind == Width ? FAMILY_WIDTH_PARAM : FAMILY_HEIGHT_PARAM; }

DrawnSize::DrawnSize(std::vector<CurveElem*> curves, const Plane& plane, Kind kind)
    : curves_(std::move(curves)), kind_(kind), direction_(getDirectionOfSize(plane, kind)) {
    double low = std::numeric_limits<double>::infinity(), high = -low;
    for (const CurveElem* element : curves_)
        for (const XYZ& p : element->getCurve()->evaluateTessPnts())
            low = std::min(low, getOffsetFromMiddle(p)), high = std::max(high, getOffsetFromMiddle(p));
    if (curves_.empty()) return;
    middle_ = (low + high) / 2;
    halfSize_ = (high - low) / 2;
}

void DrawnSize::setRevolutionAxis(const GCurve& line) {
    const CurvePoint axis = line.evaluate(0, true);
    if (direction_ == XYZ() || vecsAreParallel(axis.tangent, direction_)) return;
    halfSize_ += std::abs(getOffsetFromMiddle(axis.point));
    middle_ += getOffsetFromMiddle(axis.point);
    isRevolved_ = true;
    if (!vecsAreOrthogonal(axis.tangent, direction_)) direction_ = {}, halfSize_ = 0;
}

// --- growing -----------------------------------------------------------------------------------------------

// Decides how the ends of each curve move when the drawing grows. Round curves keep their shape, so the drawing is
// stretched at its widest part that only straight lines cross. Returns an empty list if there is none.
std::vector<DrawnSize::EndMoves> DrawnSize::decideEndMoves() const {
    std::vector<EndMoves> endMoves;
    for (const CurveElem* element : curves_)
        if (const auto& known = element->getEndMoves()[kind_]) endMoves.push_back(*known);
    if (endMoves.size() == curves_.size()) return endMoves;

    std::vector<std::pair<double, double>> fixedRanges;
    for (const CurveElem* element : curves_) {
        std::vector<double> offsets;
        for (const XYZ& p : element->getCurve()->evaluateTessPnts()) offsets.push_back(getOffsetFromMiddle(p));
        const auto [low, high] = std::ranges::minmax(offsets);
        const double farthest = std::max(std::abs(low), std::abs(high)),
                     nearest = low * high < 0 ? 0 : std::min(std::abs(low), std::abs(high));
        if (element->getCurve()->curveType() != CurveType::Line) fixedRanges.emplace_back(nearest, farthest);
        else
            for (const double end : {low, high}) fixedRanges.emplace_back(std::abs(end), std::abs(end));
    }
    std::ranges::sort(fixedRanges);
    double farthestSoFar = 0, widestGap = 0, middleOfGap = 0;
    for (const auto& [nearest, farthest] : fixedRanges) {
        if (nearest - farthestSoFar > widestGap + kVertexTolerance)
            widestGap = nearest - farthestSoFar, middleOfGap = (nearest + farthestSoFar) / 2;
        farthestSoFar = std::max(farthestSoFar, farthest);
    }
    endMoves.clear();
    if (widestGap == 0) return endMoves;
    const auto decideEndMove = [&](const XYZ& point) {
        const double offset = getOffsetFromMiddle(point);
        return static_cast<signed char>((offset > middleOfGap) - (offset < -middleOfGap));
    };
    for (const CurveElem* element : curves_)
        endMoves.push_back(
            {decideEndMove(element->getCurve()->getEnd(0)), decideEndMove(element->getCurve()->getEnd(1))});
    return endMoves;
}

Err DrawnSize::set(double size) const {
    if (curves_.empty() || direction_ == XYZ() || !(size > kVertexTolerance) || !std::isfinite(size))
        return kParameterRefused;
    if (getRadiusOfCircles() > 0) return setDiameter(size);
    if (const auto* arc = curves_.size() == 1 ? dynamic_cast<const GArc*>(curves_[0]->getCurve()) : nullptr;
        arc && !isRevolved_)
        return scaleArc(*arc, size);
    const std::vector<EndMoves> endMoves = decideEndMoves();
    if (endMoves.empty()) return kParameterRefused;
    const double halfGrowth = size / 2 - halfSize_;
    const XYZ lift = kind_ == Height && !isRevolved_ ? direction_ * halfGrowth : XYZ();
    std::vector<std::unique_ptr<GCurve>> newCurves;
    double farthestFixed = 0;
    double nearestMoving = std::numeric_limits<double>::infinity();
    for (std::size_t i = 0; i < curves_.size(); ++i) {
        const GCurve& curve = *curves_[i]->getCurve();
        if (const auto [start, end] = endMoves[i]; curve.curveType() == CurveType::Line) {
            newCurves.push_back(std::make_unique<GLine>(curve.getEnd(0) + direction_ * (start * halfGrowth) + lift,
                                                        curve.getEnd(1) + direction_ * (end * halfGrowth) + lift,
                                                        curve.getId()));
        } else {
            newCurves.push_back(curve.copy());
            newCurves.back()->move(direction_ * (start * halfGrowth) + lift);
        }
        if (newCurves.back()->isTooShort()) return kParameterRefused;
        for (int end = 0; end < 2; ++end) {
            const int endMove = endMoves[i][end];
            const double offset = getOffsetFromMiddle(curve.getEnd(end));
            if (endMove == 0) farthestFixed = std::max(farthestFixed, std::abs(offset));
            else nearestMoving = std::min(nearestMoving, offset * endMove + halfGrowth);
        }
    }
    if (!(nearestMoving > farthestFixed + kVertexTolerance)) return kParameterRefused;
    for (std::size_t i = 0; i < curves_.size(); ++i) {
        auto allEndMoves = curves_[i]->getEndMoves();
        allEndMoves[kind_] = endMoves[i];
        curves_[i]->setCurve(std::move(newCurves[i]));
        curves_[i]->setEndMoves(allEndMoves);
    }
    return 0;
}

// --- round drawings ----------------------------------------------------------------------------------------

// Returns the largest radius if all curves are arcs about one centre that add up to full circles. Otherwise, and for a
// shape that is revolved, returns 0.
double DrawnSize::getRadiusOfCircles() const {
    double largestRadius = 0, numCircles = 0;
    const GArc* previous = nullptr;
    for (const CurveElem* element : curves_) {
        const auto* arc = dynamic_cast<const GArc*>(element->getCurve());
        if (isRevolved_ || !arc || (previous && vecDist(arc->getCenter(), previous->getCenter()) > kVertexTolerance))
            return 0;
        previous = arc;
        largestRadius = std::max(largestRadius, arc->getRadius());
        numCircles += (arc->getEndParam(1) - arc->getEndParam(0)) / (2 * kPi);
    }
    return almostEqual(numCircles, std::round(numCircles)) ? largestRadius : 0;
}

// Scales a single arc, such as the swing of a door. A width grows equally on both sides, and a height only upwards.
Err DrawnSize::scaleArc(const GArc& arc, double size) const {
    if (!(halfSize_ > kVertexTolerance)) return kParameterRefused;
    const double factor = size / (2 * halfSize_), centreOffset = getOffsetFromMiddle(arc.getCenter()),
                 lift = kind_ == Height ? size / 2 - halfSize_ : 0;
    curves_[0]->setCurve(std::make_unique<GArc>(arc.getCenter() + direction_ * (centreOffset * (factor - 1) + lift),
                                                arc.getRadius() * factor, arc.getXVec(), arc.getYVec(),
                                                arc.getEndParam(0), arc.getEndParam(1), arc.getId()));
    return 0;
}

Err DrawnSize::setDiameter(double diameter) const {
    const double radiusGrowth = diameter / 2 - getRadiusOfCircles();
    std::vector<std::unique_ptr<GCurve>> newArcs;
    for (const CurveElem* element : curves_) {
        const auto& arc = static_cast<const GArc&>(*element->getCurve());
        if (!(arc.getRadius() + radiusGrowth > kVertexTolerance)) return kParameterRefused;
        const XYZ centre = arc.getCenter() + (kind_ == Height ? direction_ * radiusGrowth : XYZ());
        newArcs.push_back(std::make_unique<GArc>(centre, arc.getRadius() + radiusGrowth, arc.getXVec(), arc.getYVec(),
                                                 arc.getEndParam(0), arc.getEndParam(1), arc.getId()));
    }
    for (std::size_t i = 0; i < curves_.size(); ++i) curves_[i]->setCurve(std::move(newArcs[i]));
    return 0;
}
