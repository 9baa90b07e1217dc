// Creators for products that consist of parts: curtain walls, stairs, roofs, assemblies. The parts have creators and
// elements of their own. The aggregate's element has its name, GlobalId and properties.
//
//   auto stair = std::make_unique<GroupElementCreator>(globalId, OST_Stairs);
//   stair->setParts({flight.stepId(), landing.stepId()});    // their creators may be added later
//   set.addCreator(entity.stepId(), std::move(stair));
//
// If a part can't be created, only this part is missing.
#pragma once

#include <set>

#include "host/document/model/ADocument.h"
#include "host/document/model/PostalAddress.h"
#include "host/geometry/curves/Trf.h"
#include "module/import/creation/ElementCreator.h"
#include "module/import/shapes/ProductShape.h"

class AggregateElementCreator : public ElementCreator {
public:
    using ElementCreator::ElementCreator;
    ~AggregateElementCreator() override;

    void setLevelCreatorId(ElementCreatorId id) { level_ = id; }    // the default is the level of its parts
    void setParts(std::vector<ElementCreatorId> ids) { parts_ = std::move(ids); }

    bool isValid() const override { return !parts_.empty() || mayBeEmpty(); }

protected:
    virtual bool mayBeEmpty() const { return false; }
    // Returns null on failure. The parts remain in any case.
    virtual Element* createAggregate(const std::set<ElementId>& parts) = 0;

private:
    Err createInternal() final;

    ElementCreatorId level_ = defaultLevelCreatorId;
    std::vector<ElementCreatorId> parts_;
};

// Creates an in-place family that shows the parts. They move with it, and are deleted with it.
class CurtainWallElementCreator final : public AggregateElementCreator {
public:
    using AggregateElementCreator::AggregateElementCreator;

    void setPlace(const Trf& place) { place_ = place; }    // its coordinate system in the model
    void setOpenings(ProductShape openings) { openings_ = std::move(openings); }    // these cut all parts

private:
    // Some programs write only its name and properties, and no shape.
    bool mayBeEmpty() const override { return true; }
    Element* createAggregate(const std::set<ElementId>& parts) override;

    Trf place_;
    ProductShape openings_;
};

// A group for a building or site besides those that the document itself represents. It contains the buildings, the
// storeys, and elements outside any storey.
class PlaceElementCreator final : public ElementCreator {
public:
    using ElementCreator::ElementCreator;
    ~PlaceElementCreator() override;

    void setAddress(PostalAddress address) { address_ = std::move(address); }
    void addPart(ElementCreatorId id) { parts_.push_back(id); }    // its creator may be added later
    void addPart(ElementId id) { made_.insert(id); }

    CreationPass getPass() const override { return CreationPass::Rooms; }    // when all levels have their names
    bool isValid() const override { return true; }

private:
    Err createInternal() override;

    std::vector<ElementCreatorId> parts_;
    std::set<ElementId> made_;
    PostalAddress address_;
};

// A group, whose parts can be seen and changed like other elements.
class GroupElementCreator final : public AggregateElementCreator {
public:
    GroupElementCreator(AString globalId, ElementId category)
        : AggregateElementCreator(std::move(globalId)), category_(category) {}

    ElementId getCategory() const { return category_; }
    ElementCreatorId getFrame() const { return frame_; }
    void setFrame(ElementCreatorId id) { frame_ = id; }    // a component with the geometry that isn't in any part

private:
    Element* createAggregate(const std::set<ElementId>& parts) override;

    ElementId category_;
    ElementCreatorId frame_ = invalidCreatorId;
};
