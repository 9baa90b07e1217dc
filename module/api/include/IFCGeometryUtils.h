// What external exporters ask of faces, placements and representations, without spelling attribute names.
//
//   for (const IFCAnyHandle& face : IFCGeometryUtils::getClosedShellFaces(shell))
//       for (const IFCAnyHandle& bound : IFCGeometryUtils::getFaceBounds(face)) use(bound);
//
// What is unset reads as an empty handle, set or list.
#pragma once

#include "IFCAnyHandle.h"
#include "QuorbinApi.h"
#include "host/base/ReferenceableClass.h"

class QUORBIN_API IFCGeometryUtils : public ReferenceableClass {
public:
    // Whether the bound runs as its loop does. False also when it doesn't say.
    static bool boundaryHasSameSense(const IFCAnyHandle& faceBound);
    static ArrReturn<IFCAnyHandle> getBoundaryPolygon(const IFCAnyHandle& faceBound);
    static SetReturn<IFCAnyHandle> getFaceBounds(const IFCAnyHandle& face);
    static SetReturn<IFCAnyHandle> getClosedShellFaces(const IFCAnyHandle& closedShell);
    // Whether faces of polygons enclose something: along each edge two of them meet, and run opposite ways.
    static bool isClosedShell(const crs::Set<IFCAnyHandle>& faces);
    static IFCAnyHandle getFaceOuterBoundary(const IFCAnyHandle& entity);

    static IFCAnyHandle getPlacementRelToFromLocalPlacement(const IFCAnyHandle& localPlacement);
    static IFCAnyHandle getRelativePlacementFromLocalPlacement(const IFCAnyHandle& localPlacement);
    static void setRelativePlacement(const IFCAnyHandle& localPlacement, const IFCAnyHandle& placement);

    static ArrReturn<IFCAnyHandle> getRepresentationMaps(const IFCAnyHandle& typeObject);
    static void addItemsToShape(const IFCAnyHandle& shapeRepresentation, const crs::Set<IFCAnyHandle>& items);
};
