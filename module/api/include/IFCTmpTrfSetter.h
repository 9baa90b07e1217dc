// Writes geometry in another frame for as long as a scope lasts. Scopes end in the reverse order of their beginning.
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

// Writes geometry in another frame.
//
//   IFCTmpTrfSetter frame;
//   if (Err err = frame.initialize(session, &doorOrigin, &alongWall, &acrossWall)) return err;
class QUORBIN_API IFCTmpTrfSetter {
public:
    IFCTmpTrfSetter() = default;
    ~IFCTmpTrfSetter();
    IFCTmpTrfSetter(const IFCTmpTrfSetter&) = delete;
    IFCTmpTrfSetter& operator=(const IFCTmpTrfSetter&) = delete;

    // Inside the frame that is there, in feet. What is null stays that of the frame around; z is across both.
    // Fails for a setter that is in use, and changes nothing.
    Err initialize(ExportSession& session, const XYZ* origin, const XYZ* xAxis, const XYZ* yAxis);

    // Moves a local placement to the lower corner of what is about to be written, so that the numbers there are small,
    // and writes from there. Nothing moves when the graphics lie at the host's origin or have no extent, when the
    // placement can't be read, or when the setter is in use.
    struct BoundingBoxOptions {
        bool allowVerticalOffset = false;
        // Else `placement` becomes a new one: relative to the old, or a copy when nothing moves.
        bool reusePlacement = false;
    };
    // `location`, which may be null, receives the point that the file says now, when something moved.
    void initializeFromBoundingBox(ExportSession& session, std::span<const GNode* const> nodes, IFCAnyHandle& placement,
                                   const BoundingBoxOptions& options, XYZ* location = nullptr);
    // The same for the placement of the parameters, and as they want it. Without a placement nothing moves.
    void initializeFromBoundingBox(ExportSession& session, std::span<const GNode* const> nodes,
                                   IFCExportBodyParams& parameters, XYZ* location = nullptr);

private:
    ExportSession* session_ = nullptr;    // null until something is pushed
    int pushed_ = 0;
};

// For external exporters.
class QUORBIN_API IFCAPITmpTrfSetter final : public IFCTmpTrfSetter {
public:
    static OwnerReturn<IFCAPITmpTrfSetter> create() { return std::make_unique<IFCAPITmpTrfSetter>(); }

    void initialize(ExporterIFC& session, const Trf& frame);
    // The placement is that of the parameters. Returns how far it went.
    ValueReturn<Trf> initializeFromBoundingBox(ExporterIFC& session, const Arr<const GNode*>& nodes,
                                               IFCExportBodyParams& parameters);
};
