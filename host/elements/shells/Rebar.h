// A straight bar of steel in concrete.
//
//   Rebar& bar = document.add(std::make_unique<Rebar>(GLine({0, 0, 1}, {10, 0, 1}), 0.05));
//   bar.setAssocLevelId(level);
#pragma once

#include "host/document/model/ADocument.h"
#include "host/geometry/curves/GCurve.h"

class Rebar final : public ElementKind<Rebar> {
public:
    Rebar(const GLine& line, double diameter);
    ~Rebar() override;

    const GLine& getLine() const { return line_; }    // its middle, from end to end
    double getDiameter() const { return diameter_; }

protected:
    Err makeGRep(GRep& rep) const override;
    std::span<const KindParameter> getKindParameters() const override;

private:
    GLine line_;
    double diameter_;
};
