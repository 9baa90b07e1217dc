// Drawings of a file on their way into the plan of their storey. An annotation is drawn in parts, each with a creator
// of its own; curves have CurveElementCreator.h.
//
//   auto dimension = std::make_unique<AnnotationElementCreator>(name, globalId, properties);
//   dimension->setLevelCreatorId(storey);
//   dimension->addPart(set.addCreator(newCreatorId, std::move(text)));
//   set.addCreator(annotation.stepId(), std::move(dimension));
#pragma once

#include "host/document/display/GGroup.h"
#include "module/import/creation/ElementCreator.h"
#include "module/import/shapes/AnnotationData.h"

// What is seen in one plan alone: that of its storey, or of the ground floor.
class PlanElementCreator : public ElementCreator {
public:
    ~PlanElementCreator() override;
    void setLevelCreatorId(ElementCreatorId level) { level_ = level; }

protected:
    explicit PlanElementCreator(AString globalId = "", IFCPropertyMap properties = {})
        : ElementCreator(std::move(globalId), std::move(properties)) {}
    struct Plan {
        ElementId level, view;    // the level is -1 for what is in no storey
    };
    // Fails for a level without one.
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

// One planar face, solid unless it has a filling.
class FilledRegionElementCreator final : public PlanElementCreator {
public:
    explicit FilledRegionElementCreator(std::unique_ptr<Geometry> area) : area_(std::move(area)) {}
    ~FilledRegionElementCreator() override;

    bool isValid() const override { return area_ && !area_->isEmpty(); }

private:
    Err createInternal() override;

    std::unique_ptr<Geometry> area_;
};

// The whole of it. Its element is the first of those that it is drawn with; that one has the GlobalId
// and the properties.
class AnnotationElementCreator final : public PlanElementCreator {
public:
    AnnotationElementCreator(AString name, AString globalId, IFCPropertyMap properties = {})
        : PlanElementCreator(globalId, std::move(properties)), name_(std::move(name)), id_(std::move(globalId)) {}
    ~AnnotationElementCreator() override;

    void addPart(ElementCreatorId part) { parts_.push_back(part); }
    // What views have no elements for becomes an import symbol, in a family of its own. It is the first part then.
    void setOthers(GGroup others) { others_ = std::move(others); }

    bool isValid() const override { return !parts_.empty() || others_.numSubNodes() > 0; }

private:
    Err createInternal() override;
    Err createFamily(ElementId& instance);

    AString name_, id_;
    std::vector<ElementCreatorId> parts_;
    GGroup others_;
};
