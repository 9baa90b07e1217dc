// Writes geometry where a placement is, whatever frame was written in before.
//
//   const PlacementFrame inWall(session, getObjectPlacement(wall));
//   ... what is created now lies in the wall's coordinates ...
//
// Scopes end in the reverse order of their beginning.
#pragma once

#include "IFCAnyHandle.h"
#include "host/geometry/curves/Trf.h"

class ExportSession;

// Where something placed so lies in the document, in feet. What can't be read lies at the origin, with a warning.
Trf getPlaceInDocument(const ExportSession& session, const IFCAnyHandle& placement);

class PlacementFrame {
public:
    PlacementFrame(ExportSession& session, const IFCAnyHandle& placement)
        : PlacementFrame(session, getPlaceInDocument(session, placement)) {}
    // Seen from that place in the document, which is in feet.
    PlacementFrame(ExportSession& session, const Trf& place);
    ~PlacementFrame();
    PlacementFrame(const PlacementFrame&) = delete;
    PlacementFrame& operator=(const PlacementFrame&) = delete;

private:
    ExportSession& session_;
    int pushed_ = 0;
};
