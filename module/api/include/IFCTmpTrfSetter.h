// Transforms the geometry that is written while the setter exists. Setters must be destroyed in the reverse order of
// their creation.
//
//   IFCAPITmpTrfSetter frame;
//   frame.initialize(session, doorPlacement);
//   writeGeometry(door);    // given in coordinates relative to that placement
#pragma once

#include <span>

#include "IFCAnyHandle.h"
#include "QuorbinApi.h"
#include "host/base/Arr.h"
#include "host/base/ItfGenericError.h"
#include "host/base/OwnerReturn.h"
#include "host/geometry/curves/Trf.h"

class ExporterIFC;
class ExportSession;
class GNode;
class IFCExportBodyParams;

class QUORBIN_API IFCTmpTrfSetter {
public:
    IFCTmpTrfSetter() = default;
    // Applies only this transform, in feet, instead of nesting it in the current one.
    IFCTmpTrfSetter(ExportSession& session, const Trf& trf);
    ~IFCTmpTrfSetter();
    IFCTmpTrfSetter(const IFCTmpTrfSetter&) = delete;
    IFCTmpTrfSetter& operator=(const IFCTmpTrfSetter&) = delete;

    // Sets the coordinate system that the geometry is given in, relative to the current one and in feet. Null stands
    // for the current origin or axis; z is perpendicular to both axes. Fails, and changes nothing, if the setter is
    // already in use.
    Err initialize(ExportSession& session, const XYZ* origin, const XYZ* xAxis, const XYZ* yAxis);

    struct BoundingBoxOptions {
        bool allowVerticalOffset = false;
        // Changes the given placement. Otherwise, the caller gets a new one: relative to the old one, or a copy if
        // nothing moves.
        bool reusePlacement = false;
    };
    // Moves a local placement to the lower corner of the graphics, so that these can be written relative to it with
    // small coordinates. Nothing moves unless the graphics lie away from the origin of their coordinates. If the
    // placement moves, `location` receives its new location relative to the parent placement, in the file's unit.
    // `location` may be null.
    void initializeFromBoundingBox(ExportSession& session, std::span<const GNode* const> nodes, IFCAnyHandle& placement,
                                   const BoundingBoxOptions& options, XYZ* location = nullptr);
    // Like the function above, with placement and options from the parameters. Does nothing if they have no placement.
    void initializeFromBoundingBox(ExportSession& session, std::span<const GNode* const> nodes,
                                   IFCExportBodyParams& parameters, XYZ* location = nullptr);

private:
    ExportSession* session_ = nullptr;    // null until something is pushed
    int pushedTransformId_ = 0;
};

// The form of IFCTmpTrfSetter for external exporters.
class QUORBIN_API IFCAPITmpTrfSetter final : public IFCTmpTrfSetter {
public:
    static OwnerReturn<IFCAPITmpTrfSetter> create() { return std::make_unique<IFCAPITmpTrfSetter>(); }

    void initialize(ExporterIFC& exporterIFC, const Trf& frame);
    // Moves the placement of the parameters to the lower corner of the nodes, vertically only if the parameters allow
    // it. Returns its translation from the parent placement, in the file's unit, or the identity if nothing moved.
    ValueReturn<Trf> initializeFromBoundingBox(ExporterIFC& exporterIFC, const Arr<const GNode*>& nodes,
                                               IFCExportBodyParams& parameters);
};
