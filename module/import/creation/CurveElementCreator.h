// Curves of a file on their way into the document, and the planes that some of them are drawn on.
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
    // A curve of the model is seen in every view, one of a plan only there.
    enum class Place { Model, PlanView };

    // Keeps a copy of the curve, and its graphics style.
    CurveElementCreator(const GCurve& curve, Place place) : curve_(curve.copy()), place_(place) {}
    ~CurveElementCreator() override;

    void setLevelCreatorId(ElementCreatorId level) { level_ = level; }
    // That of the level unless it is set.
    void setSketchPlaneCreatorId(ElementCreatorId plane) { sketchPlane_ = plane; }
    // A graphics style of the document.
    void setLineStyleId(ElementId style) { curve_->setGStyleId(style); }
    // That of lines unless it is set.
    void setCategoryId(ElementId category) { category_ = category; }

    CreationPass getPass() const override { return CreationPass::Curves; }
    bool isValid() const override;    // not for curves without length or end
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
