// Creators for curves, and for the sketch planes that some of them need.
//
//   auto line = std::make_unique<CurveElementCreator>(GLine(from, to), CurveElementCreator::Place::PlanView);
//   line->setLevelCreatorId(storey);
//   line->setLineStyleId(dashed);
//   set.addCreator(newCreatorId, std::move(line));
#pragma once

#include "host/geometry/curves/GCurve.h"
#include "module/import/creation/ElementCreator.h"

class CurveElementCreator final : public ElementCreator {
public:
    // Model curves are visible in every view, and the others only in the plan of their level.
    enum class Place { Model, PlanView };

    // Copies the curve, including its graphics style.
    CurveElementCreator(const GCurve& curve, Place place) : curve_(curve.copy()), place_(place) {}
    ~CurveElementCreator() override;

    void setLevelCreatorId(ElementCreatorId level) { level_ = level; }
    // The default is the sketch plane of the level.
    void setSketchPlaneCreatorId(ElementCreatorId plane) { sketchPlane_ = plane; }
    // A graphics style of the document.
    void setLineStyleId(ElementId style) { curve_->setGStyleId(style); }
    // The default is the category of lines.
    void setCategoryId(ElementId category) { category_ = category; }

    CreationPass getPass() const override { return CreationPass::Curves; }
    bool isValid() const override;    // false for curves that are too short or infinite
    bool isEqual(const ElementCreator& other) const override;

private:
    Err createInternal() override;

    std::unique_ptr<GCurve> curve_;
    Place place_;
    ElementId category_;
    ElementCreatorId level_ = defaultLevelCreatorId, sketchPlane_ = invalidCreatorId;
};

class SketchPlaneElementCreator final : public ElementCreator {
public:
    explicit SketchPlaneElementCreator(const Plane& plane) : plane_(plane) {}
    ~SketchPlaneElementCreator() override;

    bool isValid() const override { return true; }

private:
    Err createInternal() override;

    Plane plane_;
};
