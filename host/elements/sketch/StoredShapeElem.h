// Elements whose shape is stored as given, and isn't computed again after changes: stairs, railings, mullions.
#pragma once

#include "host/document/display/SharedGRep.h"
#include "host/elements/sketch/LevelBoundElem.h"

class StoredShapeElem : public LevelBoundElem {
public:
    ~StoredShapeElem() override;

    // Moves the shape if its level has moved, and records the present level. This may be the level of the host, which
    // can change without a call of setAssocLevelId.
    Err makeConsistent() override;

protected:
    explicit StoredShapeElem(std::unique_ptr<GRep> graphics) : graphics_(std::move(graphics)) {}
    StoredShapeElem(const StoredShapeElem&) = default;
    StoredShapeElem& operator=(const StoredShapeElem&) = default;

    void transform(const Trf& by);
    Err makeGRep(GRep& rep) const override;
    void raiseBy(double height) const override;

private:
    mutable SharedGRep graphics_;
};
