// The family of doors or windows that look alike and cut the same hole.
//
//   DoorWindowData data{.name = name, .host = wall.stepId(), .trf = mapped.trf};
//   if (Err err = readMappedShape(mapped, session, data.body)) return err;
//   if (Err err = processIFCBodyRepresentations(opening, session, BodyUse::Cut, data.openings)) return err;    // where it is in the model
//   data.openings.transform(toProduct);                                                           // and for the door
//
// Everything is in feet and in the coordinates of the product, whatever its axes are.
#pragma once

#include "host/geometry/curves/CurveLoop.h"
#include "module/import/creation/families/FamilyElementCreator.h"

// A leaf of a door, or what is behind the frame of a window.
struct DoorPanel {
    double depth = 0;
    double width = 1;    // as a part of the door's
};
struct WindowPanel {
    double frameDepth = 0, frameThickness = 0;
};

struct DoorWindowData {
    AString name;                                // of the family
    int number = 0;                              // of the product in the file
    AString operationType;                       // as in the file: SINGLE_SWING_LEFT
    ElementCreatorId host = invalidCreatorId;    // what the first product of the family stands in,
    Trf trf;                                     // and where that product is in the model
    // The product's own axes, as its shape sees them: they say to which side it opens.
    Trf own;
    ProductShape openings;    // what it cuts out of its host
    ProductShape body;        // built of the measures below when the file has none; doors may lack it
    std::vector<std::unique_ptr<GCurve>> plan;     // how the file draws it, seen from above
    double overallHeight = 0, overallWidth = 0;    // 0 when the file doesn't say

    std::vector<DoorPanel> doorPanels;              // at most two
    std::vector<WindowPanel> windowPanels;          // at most three
    double liningDepth = 0, liningThickness = 0;    // of windows; 0 is no lining
    // From where the first opening starts to the product, the way it is extruded.
    double placementOffset = 0;
};

class DoorWindowElementCreator : public FamilyElementCreator {
public:
    explicit DoorWindowElementCreator(DoorWindowData data);
    ~DoorWindowElementCreator() override;
    bool isValid() const override { return !data_.openings.isEmpty(); }
    // One with these openings, as seen from it. Some programs place it anywhere. A door without a body can't.
    bool standsBeside(const BBox& openings) const;

private:
    void createNeeded() final;
    Err fill(Family& family, FamilySymbol& symbol) final;
    bool isDoor() const { return getFamilyCategoryId() == OST_Doors; }
    void moveToFamily(const HostObj* host);
    Err cutWall(Family& family);
    bool createPlanRepresentation(Family& family, double wallWidth);
    bool drawInPlan(Family& family, const std::vector<std::unique_ptr<GCurve>>& curves);

    DoorWindowData data_;
    const BBox seen_;    // from the first one in the file
    double openingWidth_ = 0;
};

class DoorElementCreator final : public DoorWindowElementCreator {
public:
    using DoorWindowElementCreator::DoorWindowElementCreator;
    ~DoorElementCreator() override;

private:
    ElementId getFamilyCategoryId() const override { return OST_Doors; }
};

class WindowElementCreator final : public DoorWindowElementCreator {
public:
    using DoorWindowElementCreator::DoorWindowElementCreator;
    ~WindowElementCreator() override;

private:
    ElementId getFamilyCategoryId() const override { return OST_Windows; }
};
