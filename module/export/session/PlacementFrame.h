// Writes geometry relative to a placement, whatever the current frame is.
//
//   const PlacementFrame inWall(session, getObjectPlacement(wall));
//   ... what is created now lies in the wall's coordinates ...
//
// Scopes must end in the reverse order of their creation.
#pragma once

#include "IFCAnyHandle.h"
#include "host/geometry/curves/Trf.h"

class ExportSession;

// Returns the transform to the document, in feet. If the placement can't be read, this is the identity, with a warning.
Trf getPlaceInDocument(const ExportSession& session, const IFCAnyHandle& placement);

class PlacementFrame {
public:
    PlacementFrame(ExportSession& session, const IFCAnyHandle& placement)
        : PlacementFrame(session, getPlaceInDocument(session, placement)) {}
    // Takes the position in the document, in feet.
    PlacementFrame(ExportSession& session, const Trf& place);
    ~PlacementFrame();
    PlacementFrame(const PlacementFrame&) = delete;
    PlacementFrame& operator=(const PlacementFrame&) = delete;

private:
    ExportSession& session_;
    int pushed_ = 0;
};
