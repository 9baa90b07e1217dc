// Where the geometry of an element goes while it is written, and in which plane its curves lie.
//
//   std::vector<IFCAnyHandle> curves;
//   IFCInfo info(curves, session, Plane(), {0, 0, 1}, IFCCurveChoice::InPlane);
//   IFCGNodeExporter(session, session.getCurrentExporter()).visit(*element.getGRep());
//
// The newest record of the session receives everything. What has no container of its own there goes to the sub-objects,
// and without those it is dropped. The containers stay their owner's, and must live longer than the record.
//
// Records go in the reverse order of their making. The whole module compares points as the newest that
// merges them does.
#pragma once

#include <optional>

#include "host/geometry/curves/Surface.h"
#include "module/export/geometry/Faces.h"
#include "module/export/session/ElementScope.h"

// A drawing has the curves that lie in its plane. A body casts all that it has onto it.
enum class IFCCurveChoice { All, InPlane };

class IFCInfo;

// Makes a record the session's newest, as long as both live. Another that is newer by then stays, and
// developers are warned.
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

    // Curves, in the order in which they are made. They are seen along the direction and written in the
    // coordinates of the plane.
    IFCInfo(std::vector<IFCAnyHandle>& curves, ExportSession& session, const Plane& plane, const XYZ& direction,
            IFCCurveChoice choice = IFCCurveChoice::All);
    // Faces: a set for each solid or shell.
    IFCInfo(std::vector<Handles>& faceSets, ExportSession& session, double mergeTolerance);
    // Surfaces.
    IFCInfo(Handles& surfaces, ExportSession& session, double mergeTolerance);
    // A whole body: its faces and, unless it is null, everything else.
    IFCInfo(std::vector<Handles>& faceSets, Handles* subObjects, ExportSession& session, const Plane& plane,
            const XYZ& direction, double mergeTolerance);

    // --- receiving: handles without value are ignored ---
    void addCurveSubObject(const IFCAnyHandle& curve);
    void addFaceSubObject(const IFCAnyHandle& face);    // to the set begun last
    void addSurfaceSubObject(const IFCAnyHandle& surface);
    void addFaceArr();    // begins a set; warns when there is nowhere to put it

    // --- what to write, and how ---
    bool wantsFaces() const { return pointCache_.has_value(); }    // or surfaces
    bool wantsSurfaces() const { return surfaces_ != nullptr; }
    bool wantsMeshOutlines() const { return isBodyTraversal_ && subObjects_; }
    bool isBodyTraversal() const { return isBodyTraversal_; }
    bool exporting2d() const { return exporting2d_; }
    IFCPointHandleCache* getPointCache() { return pointCache_ ? &*pointCache_ : nullptr; }

    // Plane and direction as the file sees them, whatever transforms the export has pushed since. Null where no
    // curves are written.
    const Plane* getExportPlane() const { return exportPlane_ ? &*exportPlane_ : nullptr; }
    const XYZ& getExportDirection() const { return exportDirection_; }

private:
    explicit IFCInfo(ExportSession& session) : session_(session), isNewest_(session, this) {}
    void setPlane(const Plane& plane, const XYZ& direction);
    void addSubObject(Handles* receiver, const IFCAnyHandle& item);

    ExportSession& session_;
    const ExporterIFCCurrInfoSetter isNewest_;
    std::vector<IFCAnyHandle>* curves_ = nullptr;
    std::vector<Handles>* faceSets_ = nullptr;
    Handles *surfaces_ = nullptr, *subObjects_ = nullptr;
    std::optional<Plane> exportPlane_;
    XYZ exportDirection_;
    std::optional<IFCPointHandleCache> pointCache_;
    bool isBodyTraversal_ = false, exporting2d_ = false;
};
