// A boundary of a room: an element such as a wall or door, or a virtual boundary. An exporter can keep these records in
// the session until both rooms and elements are written, and then make an IfcRelSpaceBoundary of each.
//
//   session.getSpaceBoundaryListForWrite().push_back(*IFCSpaceBoundary::create(room, wall, surface, IFCSpaceBoundaryType::Physical, true));
//
//   for (const IFCSpaceBoundary& side : session.getSpaceBoundaryList())
//       writeBoundary(session.findSpatialElementHandle(side.getSpaceId()), side.getConnectionGeometry());
#pragma once

#include "IFCAnyHandle.h"
#include "IFCEnumerations.h"
#include "host/base/ElementId.h"
#include "host/base/OwnerReturn.h"

class IFCSpaceBoundary {
public:
    enum IntOrExt { Internal = 1, External, NotDefined };

    IFCSpaceBoundary() = default;
    IFCSpaceBoundary(ElementId space, ElementId buildingElement, const IFCAnyHandle& connectionGeometry,
                     IFCSpaceBoundaryType::Enum type, int intOrExt)
        : space_(space), buildingElement_(buildingElement), connectionGeometry_(connectionGeometry), type_(type),
          intOrExt_(IntOrExt(intOrExt)) {}
    static OwnerReturn<IFCSpaceBoundary> create(ElementId space, ElementId buildingElement,
                                                const IFCAnyHandle& connectionGeometry, IFCSpaceBoundaryType::Enum type,
                                                bool isExternal) {
        return std::make_unique<IFCSpaceBoundary>(space, buildingElement, connectionGeometry, type,
                                                  isExternal ? External : Internal);
    }

    ElementId getSpaceId() const { return space_; }
    ElementId getBuildingElementId() const { return buildingElement_; }
    const IFCAnyHandle& getConnectionGeometry() const { return connectionGeometry_; }
    const IFCAnyHandle& getConnectionGeom() const { return connectionGeometry_; }
    IFCSpaceBoundaryType::Enum spaceBoundaryType() const { return type_; }
    IFCSpaceBoundaryType::Enum getPhysOrVirt() const { return type_; }
    IntOrExt getIntOrExt() const { return intOrExt_; }
    bool isExternal() const { return intOrExt_ == External; }    // the boundary is part of the building's envelope

private:
    ElementId space_, buildingElement_;
    IFCAnyHandle connectionGeometry_;
    IFCSpaceBoundaryType::Enum type_ = IFCSpaceBoundaryType::NotDefined;
    IntOrExt intOrExt_ = NotDefined;
};
