// Writes a face for each triangle of a solid or mesh.
//
//   FacetWriter writer(session, solid.getFacets());
//   IFCAnyHandle shell = file.createClosedShell(writer.createFaces(solid.getFacets().triangles));
//
// Faces are written in the session's current frame. A transaction is needed.
#pragma once

#include "host/geometry/polygons/FacetedTopology.h"
#include "module/export/session/ExportSession.h"

class FacetWriter {
public:
    FacetWriter(ExportSession& session, const FacetedTopology& facets);

    // Takes some or all triangles of the facets. The faces of one call share their points.
    std::set<IFCAnyHandle> createFaces(std::span<const Triangle> triangles);

private:
    const IFCAnyHandle& getOrCreatePoint(std::int32_t number);

    ExportSession& session_;
    const FacetedTopology& facets_;
    const bool isMirrored_;               // mirroring reverses the order of corners
    std::vector<IFCAnyHandle> points_;    // by number; created when needed
};
