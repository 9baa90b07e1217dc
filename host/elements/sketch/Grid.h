// Grid lines of a building, across all levels: "A", "B", "1", "2".
#pragma once

#include "host/document/model/ADocument.h"
#include "host/geometry/curves/GCurve.h"

class Grid final : public ElementKind<Grid> {
public:
    Grid(std::unique_ptr<GCurve> curve, const AString& tag);
    ~Grid() override;

    // Returns null if the curve is unbound or too short. Adds a number to a tag that another grid line has.
    static Grid* create(ADocument& document, std::unique_ptr<GCurve> curve, const AString& tag);

    const GCurve& getCurve() const { return *curve_; }

protected:
    Err makeGRep(GRep& rep) const override;

private:
    AnyCurve curve_;
};
