// Curves that aren't lines, arcs or ellipses. Their nearest points, offsets and lengths may be approximate.
#pragma once

#include "host/geometry/curves/GCurve.h"

// The base of polylines, polycurves and splines. Their offsets are polylines.
class GFreeCurve : public GCurve {
public:
    void unBoundCurve() override {}
    Err projectPoint(const XYZ& point, double& parameter) const override;
    std::unique_ptr<GCurve> offset(double distance, const XYZ& normal = {0, 0, 1}) const override;
};

std::unique_ptr<GCurve> offsetAsPolyLine(const GCurve& curve, double distance, const XYZ& normal);

// The parameter counts the points: 2.5 is half way between the third and the fourth.
class GPolyLine final : public GFreeCurve {
public:
    explicit GPolyLine(std::vector<XYZ> points, int id = -1);    // at least two

    const std::vector<XYZ>& getPoints() const { return points_; }

    GNodeType getGNodeType() const override { return GNodeType::PolyLine; }
    CurveType curveType() const override { return CurveType::PolyLine; }
    std::unique_ptr<GCurve> copy() const override { return std::make_unique<GPolyLine>(*this); }
    void flip() override;
    void move(const XYZ& by) override;
    std::unique_ptr<GCurve> transformed(const Trf& trf) const override;
    XYZ pointAt(double parameter) const override;
    XYZ derivativeAt(double parameter) const override;
    double lengthBetween(double start, double end) const override;

protected:
    std::vector<double> tessParams(const TessEpsCntrl& control) const override;

private:
    std::vector<XYZ> points_;
};

// Bound curves, each starting where the one before ends. Parameter 1.5 is the middle of the second curve.
class GPolyCurve final : public GFreeCurve {
public:
    explicit GPolyCurve(std::vector<std::unique_ptr<GCurve>> curves, int id = -1);    // at least one curve
    GPolyCurve(const GPolyCurve& other);

    const std::vector<std::unique_ptr<GCurve>>& getCurves() const { return curves_; }

    GNodeType getGNodeType() const override { return GNodeType::PolyCurve; }
    CurveType curveType() const override { return CurveType::PolyCurve; }
    std::unique_ptr<GCurve> copy() const override { return std::make_unique<GPolyCurve>(*this); }
    void flip() override;
    void move(const XYZ& by) override;
    std::unique_ptr<GCurve> transformed(const Trf& trf) const override;
    XYZ pointAt(double parameter) const override;
    XYZ derivativeAt(double parameter) const override;
    double lengthBetween(double start, double end) const override;

protected:
    std::vector<double> tessParams(const TessEpsCntrl& control) const override;

private:
    std::pair<int, double> locate(double parameter) const;    // the index of a curve, and the parameter on it

    std::vector<std::unique_ptr<GCurve>> curves_;
};

// A rational B-spline. It has degree + 1 more knots than control points, in ascending order.
class GNurbSpline : public GFreeCurve {
public:
    // If there are no weights, all are 1.
    GNurbSpline(int degree, std::vector<XYZ> controlPoints, std::vector<double> knots, std::vector<double> weights = {},
                int id = -1);

    int getDegree() const { return degree_; }
    const std::vector<XYZ>& getControlPoints() const { return points_; }
    const std::vector<double>& getKnots() const { return knots_; }
    const std::vector<double>& getWeights() const { return weights_; }

    GNodeType getGNodeType() const override { return GNodeType::NurbSpline; }
    CurveType curveType() const override { return CurveType::Spline; }
    std::unique_ptr<GCurve> copy() const override { return std::make_unique<GNurbSpline>(*this); }
    void flip() override;
    void move(const XYZ& by) override;
    std::unique_ptr<GCurve> transformed(const Trf& trf) const override;
    XYZ pointAt(double parameter) const override;
    XYZ derivativeAt(double parameter) const override;

protected:
    std::vector<double> tessParams(const TessEpsCntrl& control) const override;

private:
    int degree_;
    std::vector<XYZ> points_;
    std::vector<double> knots_, weights_;
};

// A spline through given points with given derivatives. The parameter at each point is the point's index.
class GHermiteSpline final : public GNurbSpline {
public:
    GHermiteSpline(const std::vector<XYZ>& points, const std::vector<XYZ>& derivatives, int id = -1);
    GNodeType getGNodeType() const override { return GNodeType::HermiteSpline; }
    std::unique_ptr<GCurve> copy() const override;
};
