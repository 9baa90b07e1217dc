// A record that collects the geometry of an element while it is written, and defines the plane of its curves.
//
//   std::vector<IFCAnyHandle> curves;
//   IFCInfo info(curves, session, Plane(), {0, 0, 1}, IFCCurveChoice::ParallelToPlane);
//   IFCGNodeExporter(session, session.getCurrentExporter()).visit(*element.getGRep());
//
// The session's newest record receives everything. Items without a container of their own go to `subObjects` or, if
// that is null, are dropped. The caller owns the containers, which must outlive the record.
//
// Records must be destroyed in reverse order.
#pragma once

#include <optional>

#include "host/geometry/curves/Surface.h"
#include "module/export/geometry/Faces.h"
#include "module/export/session/ElementScope.h"

// Which curves to write. Those that aren't parallel to the plane are either projected onto it or left out.
enum class IFCCurveChoice { All, ParallelToPlane };

class IFCInfo;

// Makes a record the session's newest until the scope ends. If another record is the newest by then, both stay, with a
// warning.
class ExporterIFCCurrInfoSetter {
public:
    ExporterIFCCurrInfoSetter(ExportSession& session, IFCInfo* info) : session_(session), info_(info) {
        session_.pushIFCInfo(info);
    }
    ~ExporterIFCCurrInfoSetter();
    ExporterIFCCurrInfoSetter(const ExporterIFCCurrInfoSetter&) = delete;
    ExporterIFCCurrInfoSetter& operator=(const ExporterIFCCurrInfoSetter&) = delete;

private:
    ExportSession& session_;
    const IFCInfo* const info_;
};

class IFCInfo {
public:
    using Handles = std::set<IFCAnyHandle>;

    // Collects curves in the order of their creation. They are projected along the direction, and written in the
    // coordinates of the plane.
    IFCInfo(std::vector<IFCAnyHandle>& curves, ExportSession& session, const Plane& plane, const XYZ& direction,
            IFCCurveChoice choice = IFCCurveChoice::All);
    // Collects faces, with a set for each mesh, and for each shell of a solid.
    IFCInfo(std::vector<Handles>& faceSets, ExportSession& session, double mergeTolerance);
    // Collects surfaces.
    IFCInfo(Handles& surfaces, ExportSession& session, double mergeTolerance);
    // Collects a whole body: its faces and, unless `subObjects` is null, its curves.
    IFCInfo(std::vector<Handles>& faceSets, Handles* subObjects, ExportSession& session, const Plane& plane,
            const XYZ& direction, double mergeTolerance);

    // --- receiving: empty handles are ignored ---
    void addCurveSubObject(const IFCAnyHandle& curve);
    void addFaceSubObject(const IFCAnyHandle& face);    // to the last set
    void addSurfaceSubObject(const IFCAnyHandle& surface);
    void addFaceArr();    // begins a set; warns if faces aren't collected

    // --- what to write, and how ---
    bool wantsFacesOrSurfaces() const { return pointCache_.has_value(); }
    bool wantsSurfaces() const { return surfaces_ != nullptr; }
    bool wantsMeshOutlines() const { return isBodyTraversal_ && subObjects_; }
    bool isBodyTraversal() const { return isBodyTraversal_; }
    bool exporting2d() const { return exporting2d_; }    // whether only curves parallel to the plane are written
    IFCPointHandleCache* getPointCache() { return pointCache_ ? &*pointCache_ : nullptr; }

    // Return the plane and direction that the constructor was given, converted to the coordinates of the file. The
    // plane is null if there was none.
    const Plane* getExportPlane() const { return exportPlane_ ? &*exportPlane_ : nullptr; }
    const XYZ& getProjectionDirection() const { return projectionDirection_; }

private:
    explicit IFCInfo(ExportSession& session) : session_(session), registration_(session, this) {}
    void setPlane(const Plane& plane, const XYZ& direction);
    void addSubObject(Handles* receiver, const IFCAnyHandle& item);

    ExportSession& session_;
    const ExporterIFCCurrInfoSetter registration_;
    std::vector<IFCAnyHandle>* curves_ = nullptr;
    std::vector<Handles>* faceSets_ = nullptr;
    Handles *surfaces_ = nullptr, *subObjects_ = nullptr;
    std::optional<Plane> exportPlane_;
    XYZ projectionDirection_;
    std::optional<IFCPointHandleCache> pointCache_;
    bool isBodyTraversal_ = false, exporting2d_ = false;
};
