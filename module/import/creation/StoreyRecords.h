// Data about the storeys of a file. Heights are in feet.
#pragma once

#include <map>
#include <span>
#include <unordered_map>
#include <utility>

#include "host/base/ElementId.h"
#include "module/import/creation/BoundaryCurves.h"
#include "module/import/creation/ElementCreatorId.h"

// The plan of a level, and the sketch plane for drawings there.
struct LevelPlan {
    ElementId view, sketchPlane;
};

class StoreyRecords {
public:
    bool isEmpty() const { return elevations_.empty(); }
    void setElevation(ElementCreatorId level, double elevation) { elevations_[level] = elevation; }
    double getElevation(ElementCreatorId level) const;    // 0 for an unknown level
    std::vector<ElementCreatorId> getLevelsFromLowest() const;
    ElementCreatorId findGroundFloor() const;    // the default level when there is no storey

    // Records the creator for the storey's own shape. The storey itself becomes a level.
    void setShape(ElementCreatorId level, ElementCreatorId shape) { shapes_[level] = shape; }
    ElementCreatorId findShape(ElementCreatorId level) const;    // invalidCreatorId without a shape

    // Returns the plan and sketch plane of a level that this import has created, and -1 for others.
    LevelPlan getPlan(ElementId level) const;
    void setPlan(ElementId level, const LevelPlan& plan) { plans_[level] = plan; }

    // Adds boundaries of a room. Those that meet the level are drawn on it, except along walls. Boundaries that
    // adjacent rooms share are drawn once.
    void addBoundaryLoops(std::span<const CurveLoop> outlines, ElementCreatorId level);
    // Adds the outline of a room, whose floor may be up to 4 feet above or below the level.
    void addRoomOutline(std::vector<CurveLoop> outline, ElementCreatorId level);
    std::map<ElementCreatorId, BoundaryCurves> takeBoundaries() { return std::exchange(boundaries_, {}); }

private:
    std::unordered_map<ElementCreatorId, double> elevations_;
    std::unordered_map<ElementCreatorId, ElementCreatorId> shapes_;
    std::map<ElementCreatorId, BoundaryCurves> boundaries_;
    std::unordered_map<ElementId, LevelPlan> plans_;
};
