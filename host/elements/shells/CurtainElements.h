// Curtain walls and systems: panels between mullions. The caller creates and places all of them, because no layout is
// computed here.
//
//   MullionBase& mullion = document.add(std::make_unique<MullionBase>(bar));
//   CurtainGridLine& line = document.add(std::make_unique<CurtainGridLine>(std::vector{mullion.getId()}));
//   CurtainElement& curtain = document.add(std::make_unique<CurtainElement>(level));
//   curtain.setCurtainGrids({{.panelIds = panels, .gridLineIds = {line.getId()}}});
//
// Panels are elements of any kind, mostly instances of families.
#pragma once

#include "host/elements/shells/HostObj.h"
#include "host/elements/sketch/StoredShapeElem.h"

// A host that consists only of panels and mullions.
class CurtainElement : public ElementKind<CurtainElement, HostObj> {
public:
    explicit CurtainElement(ElementId level);
    ~CurtainElement() override;

    Trf getPlacement() const override;
    Err moveBy(const Trf& by) override;

protected:
    Err makeBody(Geometry&, std::vector<HostCut>&) const override { return 0; }
    bool startsWithFirstLayer() const override { return true; }

private:
    Trf placement_;    // relative to its level
};

// A curtain system: a curtain wall with several faces, and a grid for each.
class CurtaSystem final : public ElementKind<CurtaSystem, CurtainElement> {
public:
    using ElementKind::ElementKind;
    ~CurtaSystem() override;
};

class CurtainGridLine final : public ElementKind<CurtainGridLine> {
public:
    explicit CurtainGridLine(std::vector<ElementId> mullionIds) : mullionIds_(std::move(mullionIds)) {}
    ~CurtainGridLine() override;

    const std::vector<ElementId>& getMullionIds() const { return mullionIds_; }
    ElementId getHostId() const override { return curtainId_; }
    // Both calls are passed on to the mullions on the line.
    void joinCurtain(ElementId curtain);
    void moveBy(const Trf& by);

protected:
    void listParents(std::vector<ElementId>& parents) const override;

private:
    std::vector<ElementId> mullionIds_;
    ElementId curtainId_;
};

// A mullion of any shape.
class MullionBase final : public ElementKind<MullionBase, StoredShapeElem> {
public:
    explicit MullionBase(std::shared_ptr<const Geometry> body);
    ~MullionBase() override;

    ElementId getHostId() const override { return curtainId_; }
    void joinCurtain(ElementId curtain);
    void moveBy(const Trf& by) { transform(by); }

protected:
    void listParents(std::vector<ElementId>& parents) const override;

private:
    ElementId curtainId_;
};
