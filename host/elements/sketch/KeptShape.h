// What the document keeps as it was given, having no recipe for it: stairs, railings, the posts of curtain walls.
#pragma once

#include "host/document/display/SharedGRep.h"
#include "host/elements/sketch/LevelBound.h"

class KeptShape : public LevelBound {
public:
    ~KeptShape() override;

    // Takes note of the level: what belongs to a host gets that one's, without setAssocLevelId.
    Err makeConsistent() override;

protected:
    explicit KeptShape(std::unique_ptr<GRep> graphics) : graphics_(std::move(graphics)) {}
    KeptShape(const KeptShape&) = default;
    KeptShape& operator=(const KeptShape&) = default;

    void transform(const Trf& by);
    Err makeGRep(GRep& rep) const override;
    void rise(double height) const override;

private:
    mutable SharedGRep graphics_;
};
