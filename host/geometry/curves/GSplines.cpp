#include "host/geometry/curves/GSplines.h"

#include <algorithm>
#include <iterator>

#include "host/geometry/curves/Minimum.h"

namespace {

// Appends the parameters that divide a range into equal pieces.
void appendDivisions(std::vector<double>& params, double from, double to, int numPieces) {
    for (int i = 1; i < numPieces; ++i) params.push_back(from + (to - from) * i / numPieces);
}

// Returns the whole numbers strictly between the two parameters.
std::vector<double> wholeNumbersBetween(double start, double end) {
    std::vector<double> params;
    for (double t = std::floor(start) + 1; t < end; ++t) params.push_back(t);
    return params;
}

}    // namespace

Err GFreeCurve::projectPoint(const XYZ& point, double& parameter) const {
    if (!vecIsFinite(point)) return 1;
    std::vector<double> params = tessParams({});
    params.insert(params.begin(), getEndParam(0));
    params.push_back(getEndParam(1));
    parameter = findArgumentOfMinimum(params, [&](double t) { return vecDist(point, pointAt(t)); });
    return 0;
}

std::unique_ptr<GCurve> GFreeCurve::offset(double distance, const XYZ& normal) const {
    return offsetAsPolyLine(*this, distance, normal);
}

std::unique_ptr<GCurve> offsetAsPolyLine(const GCurve& curve, double distance, const XYZ& normal) {
    const std::vector<XYZ> points = curve.evaluateTessPnts();
    std::vector<XYZ> offsetPoints;
    for (std::size_t i = 0; i < points.size(); ++i) {
        // At a corner, the point moves along the bisector of the two pieces. At the ends it moves perpendicular to the
        // curve, like the ends of lines and arcs.
        const bool isStart = i == 0, isEnd = i + 1 == points.size();
        XYZ directionBefore = isStart || isEnd ? curve.evaluate(isEnd, true).tangent : points[i] - points[i - 1];
        XYZ directionAfter = isStart || isEnd ? directionBefore : points[i + 1] - points[i];
        directionBefore = vecNormalized(directionBefore);
        directionAfter = vecNormalized(directionAfter);
        XYZ right = vecCross(directionBefore + directionAfter, normal);
        if (vecUnit(right)) return nullptr;
        const double cosine = vecDot(vecCross(directionBefore, normal), right);
        offsetPoints.push_back(points[i] + right * (distance / std::max(cosine, 0.25)));
    }
    return std::make_unique<GPolyLine>(std::move(offsetPoints), curve.getId());
}

// --- GPolyLine -------------------------------------------------------------------------------------------

GPolyLine::GPolyLine(std::vector<XYZ> points, int id) : points_(std::move(points)) {
    setId(id);
    setBounds(true, 0, static_cast<double>(points_.size()) - 1);
}

void GPolyLine::flip() {
    const double last = static_cast<double>(points_.size()) - 1;
    std::reverse(points_.begin(), points_.end());
    setBounds(true, last - getEndParam(1), last - getEndParam(0));
}

void GPolyLine::move(const XYZ& by) {
    for (XYZ& p : points_) p += by;
}

std::unique_ptr<GCurve> GPolyLine::transformed(const Trf& trf) const {
    auto curve = std::make_unique<GPolyLine>(*this);
    for (XYZ& p : curve->points_) p = trf.point(p);
    return curve;
}

XYZ GPolyLine::derivativeAt(double t) const {
    const int i = std::clamp(static_cast<int>(t), 0, static_cast<int>(points_.size()) - 2);
    return points_[i + 1] - points_[i];
}

XYZ GPolyLine::pointAt(double t) const {
    const int i = std::clamp(static_cast<int>(t), 0, static_cast<int>(points_.size()) - 2);
    return t == i + 1 ? points_[i + 1] : points_[i] + derivativeAt(t) * (t - i);
}

std::vector<double> GPolyLine::tessParams(const TessEpsCntrl&) const {
    return wholeNumbersBetween(getEndParam(0), getEndParam(1));
}

double GPolyLine::lengthBetween(double start, double end) const {
    double length = 0, from = start;
    for (double to : wholeNumbersBetween(start, end)) length += vecDist(pointAt(from), pointAt(to)), from = to;
    return length + vecDist(pointAt(from), pointAt(end));
}

// --- GPolyCurve ------------------------------------------------------------------------------------------

GPolyCurve::GPolyCurve(std::vector<std::unique_ptr<GCurve>> curves, int id) : curves_(std::move(curves)) {
    setId(id);
    setBounds(true, 0, static_cast<double>(curves_.size()));
}

GPolyCurve::GPolyCurve(const GPolyCurve& other) : GFreeCurve(other) {
    for (const auto& curve : other.curves_) curves_.push_back(curve->copy());
}

void GPolyCurve::flip() {
    const double count = static_cast<double>(curves_.size());
    std::reverse(curves_.begin(), curves_.end());
    for (auto& curve : curves_) curve->flip();
    setBounds(true, count - getEndParam(1), count - getEndParam(0));
}

void GPolyCurve::move(const XYZ& by) {
    for (auto& curve : curves_) curve->move(by);
}

std::unique_ptr<GCurve> GPolyCurve::transformed(const Trf& trf) const {
    auto result = std::make_unique<GPolyCurve>(*this);
    for (auto& curve : result->curves_)
        if (curve = curve->transformed(trf); !curve) return nullptr;
    return result;
}

std::pair<int, double> GPolyCurve::locate(double t) const {
    const int i = std::clamp(static_cast<int>(t), 0, static_cast<int>(curves_.size()) - 1);
    const double start = curves_[i]->getEndParam(0), end = curves_[i]->getEndParam(1);
    return {i, start + (end - start) * (t - i)};
}

XYZ GPolyCurve::pointAt(double t) const {
    const auto [i, at] = locate(t);
    return curves_[i]->pointAt(at);
}

XYZ GPolyCurve::derivativeAt(double t) const {
    const auto [i, at] = locate(t);
    return curves_[i]->derivativeAt(at) * (curves_[i]->getEndParam(1) - curves_[i]->getEndParam(0));
}

double GPolyCurve::lengthBetween(double start, double end) const {
    double length = 0, from = start;
    const auto add = [&](double to) {
        const int i = locate((from + to) / 2).first;
        const auto toCurveParameter = [&](double t) {
            return curves_[i]->getEndParam(0) + (curves_[i]->getEndParam(1) - curves_[i]->getEndParam(0)) * (t - i);
        };
        length += curves_[i]->lengthBetween(toCurveParameter(from), toCurveParameter(to));
        from = to;
    };
    for (double to : wholeNumbersBetween(start, end)) add(to);
    add(end);
    return length;
}

std::vector<double> GPolyCurve::tessParams(const TessEpsCntrl&) const {
    std::vector<double> params;
    double from = getEndParam(0);
    const auto add = [&](double to) {
        const CurveType type = curves_[locate((from + to) / 2).first]->curveType();
        appendDivisions(params, from, to, type == CurveType::Line ? 1 : 16);
        from = to;
    };
    for (double t : wholeNumbersBetween(getEndParam(0), getEndParam(1))) add(t), params.push_back(t);
    add(getEndParam(1));
    return params;
}

// --- GNurbSpline -----------------------------------------------------------------------------------------

GNurbSpline::GNurbSpline(int degree, std::vector<XYZ> controlPoints, std::vector<double> knots,
                         std::vector<double> weights, int id)
    : degree_(degree), points_(std::move(controlPoints)), knots_(std::move(knots)), weights_(std::move(weights)) {
    setId(id);
    if (weights_.empty()) weights_.assign(points_.size(), 1.0);
    setBounds(true, knots_[degree_], knots_[points_.size()]);
}

void GNurbSpline::flip() {
    const double sum = knots_.front() + knots_.back();
    std::reverse(points_.begin(), points_.end());
    std::reverse(weights_.begin(), weights_.end());
    std::reverse(knots_.begin(), knots_.end());
    for (double& knot : knots_) knot = sum - knot;
    setBounds(true, sum - getEndParam(1), sum - getEndParam(0));
}

void GNurbSpline::move(const XYZ& by) {
    for (XYZ& p : points_) p += by;
}

std::unique_ptr<GCurve> GNurbSpline::transformed(const Trf& trf) const {
    std::unique_ptr<GCurve> curve = copy();
    for (XYZ& p : static_cast<GNurbSpline&>(*curve).points_) p = trf.point(p);
    return curve;
}

XYZ GNurbSpline::pointAt(double t) const {
    // De Boor's algorithm: interpolates between the control points around t until one point is left.
    const auto last = knots_.begin() + static_cast<std::ptrdiff_t>(points_.size());
    const auto after = std::upper_bound(knots_.begin() + degree_, last, t);
    const int span = std::max(degree_, static_cast<int>(after - knots_.begin()) - 1);
    struct WeightedPoint {
        XYZ p;
        double w;
    };
    std::vector<WeightedPoint> d(degree_ + 1);
    for (int i = 0; i <= degree_; ++i) {
        const int k = span - degree_ + i;
        d[i] = {points_[k] * weights_[k], weights_[k]};
    }
    for (int round = 1; round <= degree_; ++round) {
        for (int i = degree_; i >= round; --i) {
            const int k = span - degree_ + i;
            const double width = knots_[k + degree_ - round + 1] - knots_[k];
            const double a = width > 0 ? (t - knots_[k]) / width : 0;
            d[i] = {d[i - 1].p * (1 - a) + d[i].p * a, d[i - 1].w * (1 - a) + d[i].w * a};
        }
    }
    return d[degree_].p / d[degree_].w;
}

XYZ GNurbSpline::derivativeAt(double t) const {
    const double step = 1e-5 * (knots_.back() - knots_.front());
    const double low = std::max(t - step, knots_.front()), high = std::min(t + step, knots_.back());
    return (pointAt(high) - pointAt(low)) / (high - low);
}

std::vector<double> GNurbSpline::tessParams(const TessEpsCntrl&) const {
    std::vector<double> params;
    double from = getEndParam(0);
    const double end = getEndParam(1);
    for (double knot : knots_) {
        if (!(knot > from)) continue;
        const double to = std::min(knot, end);
        appendDivisions(params, from, to, degree_ == 1 ? 1 : 8);
        if (to >= end) break;
        params.push_back(to);
        from = to;
    }
    return params;
}

// --- GHermiteSpline --------------------------------------------------------------------------------------

namespace {

// Returns the control points of a cubic Bézier curve from each point to the next. The inner ones are a third of the
// derivatives away.
std::vector<XYZ> bezierPoints(const std::vector<XYZ>& points, const std::vector<XYZ>& derivatives) {
    std::vector<XYZ> controlPoints;
    for (std::size_t i = 0; i < points.size(); ++i) {
        if (i > 0) controlPoints.push_back(points[i] - derivatives[i] / 3);
        controlPoints.push_back(points[i]);
        if (i + 1 < points.size()) controlPoints.push_back(points[i] + derivatives[i] / 3);
    }
    return controlPoints;
}

std::vector<double> bezierKnots(std::size_t numPoints) {
    std::vector<double> knots{0};
    for (std::size_t i = 0; i < numPoints; ++i) knots.insert(knots.end(), 3, static_cast<double>(i));
    knots.push_back(static_cast<double>(numPoints) - 1);
    return knots;
}

}    // namespace

GHermiteSpline::GHermiteSpline(const std::vector<XYZ>& points, const std::vector<XYZ>& derivatives, int id)
    : GNurbSpline(3, bezierPoints(points, derivatives), bezierKnots(points.size()), {}, id) {}

std::unique_ptr<GCurve> GHermiteSpline::copy() const { return std::make_unique<GHermiteSpline>(*this); }
