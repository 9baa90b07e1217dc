// Older stairs and ramps: an IfcStair or IfcRamp for each storey that they serve, and the flights, landings and stringers that it
// consists of. Who belongs to whom is in ExportSession::stairs, for the relations that the exporter writes.
#pragma once

#include "host/base/AString.h"
#include "module/export/session/ExportSession.h"

class Element;
class IFCProductWrapper;

// What can't be taken apart has one body instead. `shapeType` is the text of a user, which counts when the element says nothing.
// Fails, and writes nothing, for what can't be seen.
enum class StairKind { Stair, Ramp };
struct StairOptions {
    StairKind kind = StairKind::Stair;
    AString shapeType;
    bool isCoarse = false;    // curved faces become few triangles
};
Err exportLegacyStairsOrRamp(ExportSession& session, const Element& element, const StairOptions& options, IFCProductWrapper& wrapper);
