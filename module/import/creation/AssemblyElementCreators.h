// Creators for products that consist of parts, such as curtain walls, stairs and roofs, and for additional sites and
// buildings. The parts have creators and elements of their own. The assembly gets an additional element with the name,
// GlobalId and properties of the product.
//
//   auto stair = std::make_unique<GroupElementCreator>(globalId, OST_Stairs);
//   stair->setParts({flight.stepId(), landing.stepId()});    // their creators may be added later
//   set.addCreator(entity.stepId(), std::move(stair));
//
// If a part can't be created, only this part is missing. If none can, the assembly is missing, too, unless it is a
// curtain wall, a site or a building.
#pragma once

#include <set>

#include "host/document/model/ADocument.h"
#include "host/document/model/PostalAddress.h"
#include "host/geometry/curves/Trf.h"
#include "module/import/creation/ElementCreator.h"
#include "module/import/shapes/ProductShape.h"

class AssemblyElementCreator : public ElementCreator {
public:
    using ElementCreator::ElementCreator;
    ~AssemblyElementCreator() override;

    void setLevelCreatorId(ElementCreatorId id) { level_ = id; }    // the default is the level of one of its parts
    void setParts(std::vector<ElementCreatorId> ids) { parts_ = std::move(ids); }

    bool isValid() const override { return !parts_.empty() || mayBeEmpty(); }

protected:
    virtual bool mayBeEmpty() const { return false; }
    // Returns null on failure. The parts remain in any case.
    virtual Element* createAssembly(const std::set<ElementId>& parts) = 0;

private:
    Err createInternal() final;

    ElementCreatorId level_ = defaultLevelCreatorId;
    std::vector<ElementCreatorId> parts_;
};

// Creates an in-place family that shows the parts. They move with it, and are deleted with it.
class CurtainWallElementCreator final : public AssemblyElementCreator {
public:
    using AssemblyElementCreator::AssemblyElementCreator;

    void setPlacement(const Trf& placement) { placement_ = placement; }    // the wall's coordinate system in the model
    // Sets the openings to store with the wall.
    void setOpenings(ProductShape openings) { openings_ = std::move(openings); }

private:
    // Returns true, because some programs write only the name and properties of a curtain wall, and no shape.
    bool mayBeEmpty() const override { return true; }
    Element* createAssembly(const std::set<ElementId>& parts) override;

    Trf placement_;
    ProductShape openings_;
};

// Creates a group for a building or site besides those that the document itself represents. The group contains the
// buildings, the storeys, and elements outside any storey.
class SpatialGroupElementCreator final : public ElementCreator {
public:
    using ElementCreator::ElementCreator;
    ~SpatialGroupElementCreator() override;

    void setAddress(PostalAddress address) { address_ = std::move(address); }
    void addPart(ElementCreatorId id) { parts_.push_back(id); }    // its creator may be added later
    void addPart(ElementId id) { elements_.insert(id); }

    CreationPass getPass() const override { return CreationPass::Rooms; }    // after most elements that it contains
    bool isValid() const override { return true; }

private:
    Err createInternal() override;

    std::vector<ElementCreatorId> parts_;
    std::set<ElementId> elements_;
    PostalAddress address_;
};

// Creates a group. Its parts remain elements that users can see and change one by one.
class GroupElementCreator final : public AssemblyElementCreator {
public:
    GroupElementCreator(AString globalId, ElementId category)
        : AssemblyElementCreator(std::move(globalId)), category_(category) {}

    ElementId getCategory() const { return category_; }
    // The creator of a component with the assembly's own drawings, openings and type, or invalidCreatorId.
    ElementCreatorId getOwnComponent() const { return ownComponent_; }
    void setOwnComponent(ElementCreatorId id) { ownComponent_ = id; }

private:
    Element* createAssembly(const std::set<ElementId>& parts) override;

    ElementId category_;
    ElementCreatorId ownComponent_ = invalidCreatorId;
};
