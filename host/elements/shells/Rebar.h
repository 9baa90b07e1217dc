// A straight reinforcing bar.
//
//   Rebar& bar = document.add(std::make_unique<Rebar>(GLine({0, 0, 1}, {10, 0, 1}), 0.05));
//   bar.setAssocLevelId(level);
#pragma once

#include "host/document/model/ADocument.h"
#include "host/elements/sketch/LevelBoundElem.h"
#include "host/geometry/curves/GCurve.h"

class Rebar final : public ElementKind<Rebar, LevelBoundElem> {
public:
    Rebar(const GLine& line, double diameter);
    ~Rebar() override;

    // The axis of the bar, from end to end.
    const GLine& getLine() const {
        followLevel();
        return line_;
    }
    double getDiameter() const { return diameter_; }

protected:
    void raiseBy(double height) const override;
    Err makeGRep(GRep& rep) const override;
    std::span<const KindParameter> getKindParameters() const override;

private:
    mutable GLine line_;
    double diameter_;
};
