// A face for each triangle of a solid or mesh.
//
//   FacetWriter writer(session, solid.getFacets());
//   IFCAnyHandle shell = file.createClosedShell(writer.createFaces(solid.getFacets().triangles));
//
// They are written in the frame of the session. A transaction is needed.
#pragma once

#include "host/geometry/polygons/FacetedTopology.h"
#include "module/export/session/ExportSession.h"

class FacetWriter {
public:
    FacetWriter(ExportSession& session, const FacetedTopology& facets);

    // Some of the triangles of the facets. Those of one call share their points.
    std::set<IFCAnyHandle> createFaces(std::span<const Triangle> triangles);

private:
    const IFCAnyHandle& getPoint(std::int32_t number);

    ExportSession& session_;
    const FacetedTopology& facets_;
    const bool isMirrored_;               // the frame turns triangles round
    std::vector<IFCAnyHandle> points_;    // by number, without value until somebody needs one
};
