// Lets a reader build a solid in its own coordinate system and place it afterwards, if a mapped item mirrors or
// stretches it, or if it is far from the origin, as with national grid coordinates. Otherwise a mirrored revolution
// would turn the wrong way, no sweep could follow a stretched circle, and far from the origin tangents and seams would
// lack precision.
//
//   const LocalFrameScope localFrame(session);
//   …    // read the solid as usual
//   if (Err err = localFrame.place(solid)) return err;
#pragma once

#include "host/geometry/solids/Geometry.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/import/session/ImportInfoIFC.h"
#include "module/import/session/ImportSession.h"
#include "module/import/shapes/curves/Points.h"

class LocalFrameScope {
public:
    explicit LocalFrameScope(ImportSession& session)
        : frame_(getLocalFrame(session.getImportInfoIFC())), scope_(session) {
        constexpr double kFarAway = 1e4;    // feet
        bool isMirrored = false;
        const bool keepsShape = frame_.isConformal(&isMirrored) && !isMirrored;
        if ((keepsShape && vecLength(frame_.origin) <= kFarAway) || toLocal_.invert()) return;
        isActive_ = true;
        Trf toLocalInFileUnits = toLocal_;
        toLocalInFileUnits.origin = toLocalInFileUnits.origin / session.getLengthScale();
        scope_.pushTrf(toLocalInFileUnits);
    }

    Err place(Geometry& solid) const { return isActive_ ? solid.transform(frame_) : Err(0); }
    // Returns a box in the solid's own coordinates that surrounds the given one.
    BBox findLocalBox(const BBox& boxInDocument) const {
        if (!isActive_ || boxInDocument.isEmpty()) return boxInDocument;
        BBox box;
        const auto& [min, max] = boxInDocument;
        for (int corner = 0; corner < 8; ++corner)
            box.add(
                toLocal_.point({corner & 1 ? min.x : max.x, corner & 2 ? min.y : max.y, corner & 4 ? min.z : max.z}));
        return box;
    }

private:
    const Trf frame_;
    Trf toLocal_ = frame_;
    IFCImportTrfScope scope_;
    bool isActive_ = false;
};
