// Functions for faces, placements and representations, so that external exporters needn't use attribute names.
//
//   for (const IFCAnyHandle& face : IFCGeometryUtils::getClosedShellFaces(shell))
//       for (const IFCAnyHandle& bound : IFCGeometryUtils::getFaceBounds(face)) use(bound);
//
// Unset attributes are returned as empty handles, sets or lists.
#pragma once

#include "IFCAnyHandle.h"
#include "QuorbinApi.h"
#include "host/base/ReferenceableClass.h"

class QUORBIN_API IFCGeometryUtils : public ReferenceableClass {
public:
    // Whether the bound has the same direction as its loop. False if its Orientation is unset.
    static bool boundaryHasSameSense(const IFCAnyHandle& faceBound);
    static ArrReturn<IFCAnyHandle> getBoundaryPolygon(const IFCAnyHandle& faceBound);
    static SetReturn<IFCAnyHandle> getFaceBounds(const IFCAnyHandle& face);
    static SetReturn<IFCAnyHandle> getClosedShellFaces(const IFCAnyHandle& closedShell);
    // Whether faces of polygons form a closed shell: along each edge, two faces must meet in opposite directions.
    static bool isClosedShell(const crs::Set<IFCAnyHandle>& faces);
    // Returns the outer shell of a solid, such as an IfcFacetedBrep, not the outer boundary of a face.
    static IFCAnyHandle getFaceOuterBoundary(const IFCAnyHandle& solid);

    static IFCAnyHandle getPlacementRelToFromLocalPlacement(const IFCAnyHandle& localPlacement);
    static IFCAnyHandle getRelativePlacementFromLocalPlacement(const IFCAnyHandle& localPlacement);
    static void setRelativePlacement(const IFCAnyHandle& localPlacement, const IFCAnyHandle& placement);

    static ArrReturn<IFCAnyHandle> getRepresentationMaps(const IFCAnyHandle& typeObject);
    static void addItemsToShape(const IFCAnyHandle& shapeRepresentation, const crs::Set<IFCAnyHandle>& items);
};
