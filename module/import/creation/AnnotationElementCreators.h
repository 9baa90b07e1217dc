// Creators for annotations in the plan of their storey. An annotation consists of parts. Texts, filled regions and
// curves have creators of their own; for curves see CurveElementCreator.h.
//
//   auto dimension = std::make_unique<AnnotationElementCreator>(globalId, properties);
//   dimension->setLevelCreatorId(storey);
//   dimension->addPart(set.addCreator(newCreatorId, std::move(text)));
//   set.addCreator(annotation.stepId(), std::move(dimension));
#pragma once

#include "host/document/display/GGroup.h"
#include "module/import/creation/ElementCreator.h"
#include "module/import/shapes/AnnotationData.h"

// Creates elements that are visible in one plan only: that of their storey or, without a storey, that of the ground
// floor.
class PlanElementCreator : public ElementCreator {
public:
    using ElementCreator::ElementCreator;
    ~PlanElementCreator() override;
    void setLevelCreatorId(ElementCreatorId level) { level_ = level; }

protected:
    struct Plan {
        ElementId level, view;    // the level is -1 for elements without a storey
    };
    // Fails if the level has no plan.
    Err findPlan(Plan& plan) const;

private:
    ElementCreatorId level_ = defaultLevelCreatorId;
};

class TextElementCreator final : public PlanElementCreator {
public:
    explicit TextElementCreator(IFCImportTextData text) : text_(std::move(text)) {}
    ~TextElementCreator() override;

    bool isValid() const override { return !text_.text.empty(); }

private:
    Err createInternal() override;

    IFCImportTextData text_;
};

// Creates a region from one planar face. The default filling is solid.
class FilledRegionElementCreator final : public PlanElementCreator {
public:
    explicit FilledRegionElementCreator(std::unique_ptr<Geometry> area) : area_(std::move(area)) {}
    ~FilledRegionElementCreator() override;

    bool isValid() const override { return area_ && !area_->isEmpty(); }

private:
    Err createInternal() override;

    std::unique_ptr<Geometry> area_;
};

// Creates the whole annotation. Its element is the first part, which gets the properties. The other parts have the same
// GlobalId, unless the first one is a component.
class AnnotationElementCreator final : public PlanElementCreator {
public:
    using PlanElementCreator::PlanElementCreator;
    ~AnnotationElementCreator() override;

    void addPart(ElementCreatorId part) { parts_.push_back(part); }
    // Sets graphics other than texts, curves and filled areas. They become an import symbol in a family, whose instance
    // is the first part.
    void setOtherGraphics(GGroup graphics) { otherGraphics_ = std::move(graphics); }

    bool isValid() const override { return !parts_.empty() || otherGraphics_.numSubNodes() > 0; }

private:
    Err createInternal() override;
    Err createFamilyInstance(ElementId& instance);

    std::vector<ElementCreatorId> parts_;
    GGroup otherGraphics_;
};
