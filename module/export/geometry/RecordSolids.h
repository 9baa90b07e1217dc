// Solids from extrusions that an analysis has found.
//
//   IFCAnyHandle solid;
//   if (Err err = createExtrudedSolidFromExtrusionData(session, found[0], solid)) return err;
//
// The solid gets the material of the element that is being exported. A transaction is needed.
#pragma once

#include "IFCExtrusionData.h"
#include "module/export/session/ExportSession.h"

// Fails, and hands out nothing, for a profile that encloses nothing.
Err createExtrudedSolidFromExtrusionData(ExportSession& session, const IFCExtrusionData& extrusion, IFCAnyHandle& solid);
