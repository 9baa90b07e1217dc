// Stairs, ramps and railings. Their solids are stored, and don't change with their values. The faces of stringers have
// a FaceHist::kind of their own.
//
// Stairs and ramps also have a sketch of their runs and landings, whose curves they refer to by id. Curves with a riser
// number have a StairsCurveData.
#pragma once

#include "host/elements/sketch/Sketch.h"
#include "host/elements/sketch/StoredShapeElem.h"

class StairsCurveData final : public CurveUserData {
public:
    enum Kind { Riser = 0, Boundary = 1, WalkingLine = 3 };

    StairsCurveData(int riserNumber, Kind kind) : riserNumber(riserNumber), kind(kind) {}
    ~StairsCurveData() override;
    std::unique_ptr<CurveUserData> copy() const override { return std::make_unique<StairsCurveData>(*this); }

    int riserNumber;
    Kind kind;
};

// Returns the data that is stored with a curve of stairs, or null if the element has none.
const StairsCurveData* asStairsCurveData(const Element* element);

struct StairsRun {
    double treadDepth = 0;
    ElementId walkingLineId, boundaryIds[2];         // boundaries on the left and on the right, seen going up
    std::vector<ElementId> riserIds;                 // from the bottom up
    std::vector<ElementId> landingWalkingLineIds;    // the walking line over the landing that follows
};

// The type of stairs.
class StairsAttributes final : public ElementKind<StairsAttributes, ElementType> {
public:
    struct Values {
        bool risersPresent = true, startWithTread = false, endWithTread = false;
        int stringerPosition = 0;    // 0 if the stairs have no stringers
        double nosingLength = 0;
    };

    StairsAttributes(const AString& name, const Values& values);
    ~StairsAttributes() override;

    const Values& get() const { return values_; }
    void set(const Values& values);

private:
    Values values_;
};

// The type of a ramp.
class RampSym final : public ElementKind<RampSym, ElementType> {
public:
    enum Shape { Thick = 0, Solid = 1 };    // a slab of the type's thickness, or filled down to the floor

    RampSym(const AString& name, Shape shape, double thickness, double slope);
    ~RampSym() override;

    double getActualSlope() const { return slope_; }    // the height divided by the horizontal length

protected:
    std::span<const KindParameter> getKindParameters() const override;

private:
    int shape_;
    double thickness_, slope_;
};

// Stairs or a ramp. There is no newer class for them.
class Stairs_Legacy final : public ElementKind<Stairs_Legacy, StoredShapeElem> {
public:
    struct Values {
        double riserHeight = 0, treadDepth = 0, treadThickness = 0, width = 0;
        double height = 0;     // of one storey
        int numStoreys = 1;    // how many storeys the stairs serve
        std::vector<StairsRun> runs;
        std::vector<ElementId> boundaryIds[2];    // left and right boundaries of all runs and landings
        ElementId sketchId;
    };

    // The type determines whether these are stairs or a ramp.
    Stairs_Legacy(const ElementType& type, Values values, std::unique_ptr<GRep> graphics);
    ~Stairs_Legacy() override;

    const Values& get() const { return values_; }
    void set(Values values);
    bool isRamp() const;
    const StairsAttributes* getConstStairsAttributes() const;    // null for a ramp
    int countTotalNumberOfRisersInRuns() const;
    // Returns the height of the riser's upper edge above the foot of the stairs.
    double getHeightAtRiser(int riserNumber) const { return riserNumber * values_.riserHeight; }

protected:
    void listParents(std::vector<ElementId>& parents) const override;

private:
    Values values_;
};

// A railing of any kind. No classes are derived from it.
class BaseRailing final : public ElementKind<BaseRailing, StoredShapeElem> {
public:
    explicit BaseRailing(std::unique_ptr<GRep> graphics, ElementId host = {});
    ~BaseRailing() override;

    ElementId getHostId() const override { return hostId_; }    // the stairs or ramp that it belongs to, or -1

protected:
    void listParents(std::vector<ElementId>& parents) const override;

private:
    ElementId hostId_;
};
