// Products that consist of others: curtain walls, stairs, roofs, assemblies. The parts have creators and elements of
// their own; these hold them together, with the name, GlobalId and properties of the whole.
//
//   auto stair = std::make_unique<GroupElementCreator>(globalId, OST_Stairs);
//   stair->setParts({flight.stepId(), landing.stepId()});    // also before these have creators
//   set.addCreator(entity.stepId(), std::move(stair));
//
// A part that can't be created costs nothing but itself.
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

    void setLevelCreatorId(ElementCreatorId id) { level_ = id; }    // without one it stands on that of its parts
    void setParts(std::vector<ElementCreatorId> ids) { parts_ = std::move(ids); }

    bool isValid() const override { return !parts_.empty() || mayBeEmpty(); }

protected:
    virtual bool mayBeEmpty() const { return false; }
    // Null when it fails; the parts stay then.
    virtual Element* holdTogether(const std::set<ElementId>& parts) = 0;

private:
    Err createInternal() final;

    ElementCreatorId level_ = defaultLevelCreatorId;
    std::vector<ElementCreatorId> parts_;
};

// A family of walls, built in place, that shows its parts, moves them and takes them along when it is deleted.
class CurtainWallElementCreator final : public AggregateElementCreator {
public:
    using AggregateElementCreator::AggregateElementCreator;

    void setPlace(const Trf& place) { place_ = place; }                             // its own axes, in the model
    void setOpenings(ProductShape openings) { openings_ = std::move(openings); }    // through all of its parts

private:
    // Some programs write its name and properties, and no shape.
    bool mayBeEmpty() const override { return true; }
    Element* holdTogether(const std::set<ElementId>& parts) override;

    Trf place_;
    ProductShape openings_;
};

// A building beside the one that the document is, or a site beside that of the project: a group of its buildings,
// storeys and what stands in none.
class PlaceElementCreator final : public ElementCreator {
public:
    using ElementCreator::ElementCreator;
    ~PlaceElementCreator() override;

    void setAddress(PostalAddress address) { address_ = std::move(address); }
    void addPart(ElementCreatorId id) { parts_.push_back(id); }    // also before that has a creator
    void addPart(ElementId id) { made_.insert(id); }

    CreationPass getPass() const override { return CreationPass::Rooms; }    // when all levels have got their names
    bool isValid() const override { return true; }

private:
    Err createInternal() override;

    std::vector<ElementCreatorId> parts_;
    std::set<ElementId> made_;
    PostalAddress address_;
};

// A group. Its parts can be seen and changed as if they were alone.
class GroupElementCreator final : public AggregateElementCreator {
public:
    GroupElementCreator(AString globalId, ElementId category)
        : AggregateElementCreator(std::move(globalId)), category_(category) {}

    ElementId getCategory() const { return category_; }
    ElementCreatorId getFrame() const { return frame_; }
    void setFrame(ElementCreatorId id) { frame_ = id; }    // a component that shows what the whole has beside its parts

private:
    Element* holdTogether(const std::set<ElementId>& parts) override;

    ElementId category_;
    ElementCreatorId frame_ = invalidCreatorId;
};
