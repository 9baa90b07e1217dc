// Takes half of space away from a body, for walls that end under roofs and for gables.
#pragma once

#include "IFCAnyHandle.h"
#include "IFCValueRecords.h"
#include "module/export/session/ExportSession.h"

class VWall;
class IFCExtrusionData;

// Keeps what lies behind the plane, which is in feet, in the document. Takes extruded solids and what came of clipping them;
// an empty handle for others. A transaction is needed.
IFCAnyHandle clipBody(ExportSession& session, const IFCAnyHandle& body, const Plane& plane);

// Brings the plain extrusion of a wall's footprint to the wall's elevation, and to where roofs and other bodies end it. Bodies
// that make a hole instead come back as openings. With a range, which is in feet above the ground, the wall begins at its
// bottom. Fails, and leaves the body alone, for a wall that can't be made like that.
Err clipWall(ExportSession& session, const VWall& wall, const IFCRange* range, IFCAnyHandle& body, std::vector<IFCExtrusionData>& openings);
