// Collects the IFC curves, surfaces or faces that are made from the host's graphics.
//
//   const auto shape = IFCAPIGeometryInfo::createFaceGeometryInfo(kVertexTolerance * session.getLinearScale());
//   ExporterIFCUtils::traverseGRep(session, shape.get(), *solid, {}, false);
//   const Arr<crs::Set<IFCAnyHandle>> shells = shape->getFaces();
//   IFCAnyHandle brep = file.createFacetedBrep(file.createClosedShell(shells[0]));    // shells[1] may bound a hollow
//
// Each further traversal adds to the results. Points within the tolerance, in the file's unit, are merged.
#pragma once

#include <optional>

#include "IFCAnyHandle.h"
#include "host/geometry/curves/Surface.h"

class ExporterIFC;

class QUORBIN_API IFCAPIGeometryInfo {
public:
    enum class CollectDataType { Curves, Surfaces, Faces, FacesAndCurves, ProjectedFaces };

    // Collects curves, projected along the direction, in the plane's coordinates. With `planViewOnly`, collects only
    // those parallel to the plane.
    static OwnerReturn<IFCAPIGeometryInfo> createCurveGeometryInfo(const ExporterIFC* exporterIFC, const Plane* plane,
                                                                   const XYZ& projectionDirection, bool planViewOnly);
    // Collects surfaces: an IfcCurveBoundedPlane for each outline of a planar face, and for each triangle of other
    // faces and meshes.
    static OwnerReturn<IFCAPIGeometryInfo> createSurfaceGeometryInfo(double tolerance);
    // Collects faces. `coarse` reduces their number on curved solids.
    static OwnerReturn<IFCAPIGeometryInfo> createFaceGeometryInfo(double tolerance, bool coarse = false);
    // Collects faces. With `withCurves`, also collects curves, projected along the direction, in the plane's
    // coordinates. The curves are returned by getRepresentations.
    static OwnerReturn<IFCAPIGeometryInfo> createFaceGeometryInfo(const ExporterIFC* exporterIFC, const Plane* plane,
                                                                  const XYZ& projectionDirection, double tolerance,
                                                                  bool withCurves);

    // Copies the request, but not the results.
    IFCAPIGeometryInfo(const IFCAPIGeometryInfo& other) : request_(other.request_) {}
    IFCAPIGeometryInfo* __cloneForAPIOnly() const { return new IFCAPIGeometryInfo(*this); }

    ArrReturn<IFCAnyHandle> getCurves() const { return curves_; }    // in the order in which they were made
    SetReturn<IFCAnyHandle> getSurfaces() const { return surfaces_; }
    // Each mesh, and each shell of a solid, begins a new set. For each connected piece of a solid, the outer shell
    // comes first, then those around its cavities.
    ArrReturn<crs::Set<IFCAnyHandle>> getFaces() const { return faces_; }
    // Returns the curves that were collected together with faces, not an IfcRepresentation.
    SetReturn<IFCAnyHandle> getRepresentations() const { return representations_; }

    // The results, for adding to them.
    Arr<IFCAnyHandle>* getCurvesByRef() { return &curves_; }
    crs::Set<IFCAnyHandle>* getSurfacesByRef() { return &surfaces_; }
    Arr<crs::Set<IFCAnyHandle>>* getFacesByRef() { return &faces_; }
    crs::Set<IFCAnyHandle>* getRepsByRef() { return &representations_; }

    CollectDataType getCollectDataType() const { return request_.type; }
    double getEps() const { return request_.tolerance; }
    // Returns the plane in feet, or null if there is none.
    const Plane* getUnscaledPlane() const { return request_.plane ? &*request_.plane : nullptr; }
    const XYZ& getProjDir() const { return request_.direction; }
    bool getPlanViewOnly() const { return request_.planViewOnly; }
    bool getIsCoarse() const { return request_.isCoarse; }

private:
    struct Request {
        CollectDataType type;
        double tolerance = 0;
        std::optional<Plane> plane;
        XYZ direction;
        bool planViewOnly = false;
        bool isCoarse = false;
    };

    explicit IFCAPIGeometryInfo(const Request& request) : request_(request) {}
    static OwnerReturn<IFCAPIGeometryInfo> make(const Request& request);

    const Request request_;
    Arr<IFCAnyHandle> curves_;
    Arr<crs::Set<IFCAnyHandle>> faces_;
    crs::Set<IFCAnyHandle> surfaces_, representations_;
};
