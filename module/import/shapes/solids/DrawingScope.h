// A mapped item may mirror what it shows, or stretch it unevenly, and a site may lie at the coordinates of a
// country. What is swept, turned or combined is made where it was drawn then, and placed when it is done: mirrored,
// it would turn the other way, nothing follows a stretched circle, and far away there are too few digits left for
// tangents and seams.
//
//   const DrawingScope drawing(session);
//   …    // read as if there was no such map
//   if (Err err = drawing.place(solid)) return err;
#pragma once

#include "host/geometry/solids/Geometry.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/import/session/ImportInfoIFC.h"
#include "module/import/session/ImportSession.h"
#include "module/import/shapes/curves/Points.h"

class DrawingScope {
public:
    explicit DrawingScope(ImportSession& session) : frame_(getLocalFrame(session.getImportInfoIFC())), scope_(session) {
        constexpr double kFarAway = 1e4;
        bool isMirrored = false;
        const bool keepsShape = frame_.isConformal(&isMirrored) && !isMirrored;
        if ((keepsShape && vecLength(frame_.origin) <= kFarAway) || toDrawing_.invert()) return;
        isElsewhere_ = true;
        Trf inFileUnits = toDrawing_;
        inFileUnits.origin = inFileUnits.origin / session.getLengthScale();
        scope_.pushTrf(inFileUnits);
    }

    Err place(Geometry& solid) const { return isElsewhere_ ? solid.transform(frame_) : Err(0); }
    // Around what lies in a box of the document.
    BBox findBox(const BBox& inDocument) const {
        if (!isElsewhere_ || inDocument.isEmpty()) return inDocument;
        BBox box;
        const auto& [min, max] = inDocument;
        for (int corner = 0; corner < 8; ++corner)
            box.add(
                toDrawing_.point({corner & 1 ? min.x : max.x, corner & 2 ? min.y : max.y, corner & 4 ? min.z : max.z}));
        return box;
    }

private:
    const Trf frame_;
    Trf toDrawing_ = frame_;
    IFCImportTrfScope scope_;
    bool isElsewhere_ = false;
};
