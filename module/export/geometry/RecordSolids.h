// Solids and openings from extrusions that an analysis has found.
//
//   IFCAnyHandle solid;
//   if (Err err = createExtrudedSolidFromExtrusionData(session, found[0], solid)) return err;
//
// The solid gets the material of the element that is being exported. A transaction is needed.
#pragma once

#include "IFCExportBodyParams.h"
#include "module/export/session/ExportSession.h"

class Element;
class IFCProductWrapper;

// Fails, and hands out nothing, for a profile that encloses nothing.
Err createExtrudedSolidFromExtrusionData(ExportSession& session, const IFCExtrusionData& extrusion, IFCAnyHandle& solid);

// An IfcOpeningElement for each record, from the last one to the first, with its relation to the element that it is cut out of. The
// records are gone then; a bad one is left out, with a warning. `placement` is that of the element.
void createExtrusionOpeningElements(ExportSession& session, const IFCAnyHandle& elementHandle, const Element& element,
                          std::vector<IFCExtrusionData>& records, const IFCAnyHandle& placement, IFCLevelInfo* storey,
                          IFCProductWrapper& wrapper);
