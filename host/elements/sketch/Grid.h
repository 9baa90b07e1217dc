// Lines across all levels that a building is laid out by: "A", "B", "1", "2".
#pragma once

#include "host/document/model/ADocument.h"
#include "host/geometry/curves/GCurve.h"

class Grid final : public ElementKind<Grid> {
public:
    Grid(std::unique_ptr<GCurve> curve, const AString& tag);
    ~Grid() override;

    // Null for a curve that is unbound or too short. A tag that another line has gets a number behind it.
    static Grid* create(ADocument& document, std::unique_ptr<GCurve> curve, const AString& tag);

    const GCurve& getCurve() const { return *curve_; }

protected:
    Err makeGRep(GRep& rep) const override;

private:
    AnyCurve curve_;
};
