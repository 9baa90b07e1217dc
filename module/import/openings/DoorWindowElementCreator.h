// Creates the family of doors or windows with the same shape and opening.
//
//   DoorWindowData data{.name = name, .host = wall.stepId(), .trf = mapped.trf};
//   if (Err err = readMappedShape(mapped, session, data.body)) return err;
//   if (Err err = processIFCBodyRepresentations(opening, session, BodyUse::Cut, data.openings)) return err;
//   data.openings.transform(toProduct);    // from the model's coordinates to the door's
//
// Lengths are in feet. Shapes are in the coordinates of the product, which needn't be aligned with the wall.
#pragma once

#include "host/geometry/curves/CurveLoop.h"
#include "module/import/creation/families/FamilyElementCreator.h"

struct DoorPanel {
    double depth = 0;
    double width = 1;    // as a fraction of the door's width
};
struct WindowPanel {
    double frameDepth = 0, frameThickness = 0;
};

struct DoorWindowData {
    AString name;                                // of the family
    int number = 0;                              // of the product in the file
    AString operationType;                       // as in the file, such as SINGLE_SWING_LEFT
    ElementCreatorId host = invalidCreatorId;    // of the first product of the family
    Trf trf;                                     // places the shape of the family's first product in the model
    // The axes of the product's placement, in the coordinates of its shape. They show to which side it opens.
    Trf placementAxes;
    ProductShape openings;                              // the openings that the product cuts into its host
    ProductShape body;                                  // for windows, may be built from the sizes below
    std::vector<std::unique_ptr<GCurve>> planSymbol;    // from the file; may be empty
    double overallHeight = 0, overallWidth = 0;         // 0 if the file doesn't give them

    std::vector<DoorPanel> doorPanels;              // at most two
    std::vector<WindowPanel> windowPanels;          // at most three
    double liningDepth = 0, liningThickness = 0;    // of windows; both are 0 unless the file gives usable ones
    // The distance from the start of the first opening to the product's origin, along the opening's extrusion.
    double placementOffset = 0;
};

class DoorWindowElementCreator : public FamilyElementCreator {
public:
    explicit DoorWindowElementCreator(DoorWindowData data);
    ~DoorWindowElementCreator() override;
    bool isValid() const override { return !data_.openings.isEmpty(); }
    // Returns true if the body lies outside the box around a product's openings: some programs place doors anywhere.
    // The box must be in the coordinates of the product. Returns false if there is no body.
    bool isOutsideOpenings(const BBox& openingsExtent) const;

private:
    void createPrerequisites() final;
    Err fill(Family& family, FamilySymbol& symbol) final;
    bool isDoor() const { return getFamilyCategoryId() == OST_Doors; }
    void moveToFamily(const HostObj* host);
    Err cutWall(Family& family);
    bool createPlanRepresentation(Family& family, double wallWidth);
    bool drawInPlan(Family& family, const std::vector<std::unique_ptr<GCurve>>& curves);

    DoorWindowData data_;
    const BBox bodyExtent_;    // in the coordinates of the family's first product
    double openingWidth_ = 0;
};

// Creates a family of doors. An InstanceElementCreator creates each door.
class DoorElementCreator final : public DoorWindowElementCreator {
public:
    using DoorWindowElementCreator::DoorWindowElementCreator;
    ~DoorElementCreator() override;

private:
    ElementId getFamilyCategoryId() const override { return OST_Doors; }
};

// Creates a family of windows. An InstanceElementCreator creates each window.
class WindowElementCreator final : public DoorWindowElementCreator {
public:
    using DoorWindowElementCreator::DoorWindowElementCreator;
    ~WindowElementCreator() override;

private:
    ElementId getFamilyCategoryId() const override { return OST_Windows; }
};
