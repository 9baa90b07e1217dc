// Writes solids, faces and meshes for IFCGNodeExporter. Planar faces keep their outline and holes, others become
// triangles.
#include "host/geometry/curves/GSplines.h"
#include "host/geometry/solids/CoarseFacets.h"
#include "host/geometry/solids/GPolyMesh.h"
#include "host/geometry/solids/Solids.h"
#include "module/export/geometry/FaceLoops.h"
#include "module/export/geometry/IFCGNodeExporter.h"
#include "module/export/geometry/IFCInfo.h"
#include "module/export/session/ExportSession.h"

namespace {

class PolygonWriter {
public:
    PolygonWriter(ExportSession& session, IFCInfo& info, const XYZ& offset)
        : session_(session), info_(info), offset_(offset),
          isMirrored_(session.getIFCExportInfo().getTransform().determinant() < 0) {}

    void addFace(const Face& face, const Geometry& solid) {
        if (face.isPlanar()) addFlatFace(face);
        else exportFacets(face.getTriangles(), solid.getFacets().points);
    }

    void exportFacets(std::span<const Triangle> triangles, std::span<const XYZ> points) {
        for (const auto& [a, b, c] : triangles) add(toFileCoordinates({points[a], points[b], points[c]}), {});
    }

private:
    void addFlatFace(const Face& face) {
        for (const FaceOutline& outline : getOutlines(face)) {
            std::vector<std::vector<XYZ>> holes;
            for (const EdgeLoop* hole : outline.holes) holes.push_back(toFileCoordinates(hole->getPoints()));
            add(toFileCoordinates(outline.outer->getPoints()), holes);
        }
    }

    std::vector<XYZ> toFileCoordinates(std::vector<XYZ> polygon) const {
        for (XYZ& point : polygon) point = session_.getIFCExportInfo().projectPointIfNecessary(point + offset_);
        if (isMirrored_) std::ranges::reverse(polygon);
        return polygon;
    }

    void add(const std::vector<XYZ>& outline, const std::vector<std::vector<XYZ>>& holes) {
        IFCFileOwner& file = session_.getFileOwner();
        if (info_.wantsSurfaces()) info_.addSurfaceSubObject(file.createCurveBoundedPlane(outline, holes));
        else info_.addFaceSubObject(createFaceFromPointLoops(file, info_.getPointCache(), outline, holes));
    }

    ExportSession& session_;
    IFCInfo& info_;
    const XYZ offset_;
    const bool isMirrored_;    // mirroring reverses the order of corners
};

}    // namespace

void IFCGNodeExporter::exportFacesOf(const Geometry& original, bool beginSetPerShell) {
    IFCInfo* const info = session_.getCurrIFCInfoForWrite();
    if (!info || !info->wantsFacesOrSurfaces() || exporter_->suppressCurvesAndFaces) return;
    const std::unique_ptr<const Geometry> coarse = isCoarse_ ? makeCoarseCopy(original) : nullptr;
    const Geometry& solid = coarse ? *coarse : original;
    PolygonWriter writer(session_, *info, offset_);
    for (const std::vector<const Face*>& shell : getShells(solid)) {
        if (beginSetPerShell && !info->wantsSurfaces()) info->addFaceArr();
        for (const Face* face : shell) writer.addFace(*face, solid);
    }
}

void IFCGNodeExporter::exportBRep(const GNode& node) { exportFacesOf(static_cast<const Geometry&>(node), true); }

// Writes a face that comes without its solid, and adds it to the current set of faces.
void IFCGNodeExporter::exportFace(const GNode& node) {
    exportFacesOf(static_cast<const Geometry&>(*node.copyNode()), false);
}

void IFCGNodeExporter::exportPolyMesh(const GNode& node) {
    IFCInfo* const info = session_.getCurrIFCInfoForWrite();
    if (!info || !info->wantsFacesOrSurfaces()) return;
    const FacetedTopology& facets = static_cast<const GPolyMesh&>(node).getFacetedTopology();
    if (!info->wantsSurfaces()) info->addFaceArr();
    PolygonWriter(session_, *info, offset_).exportFacets(facets.triangles, facets.points);

    if (!info->wantsMeshOutlines()) return;
    const std::vector<std::vector<std::int32_t>> boundaries = facets.getBoundaries();
    if (boundaries.empty()) return;
    std::vector<XYZ> outline;
    for (std::int32_t pointIndex : boundaries[0]) outline.push_back(facets.points[pointIndex]);
    outline.push_back(outline[0]);
    exportCurve(GPolyLine(outline));
}
