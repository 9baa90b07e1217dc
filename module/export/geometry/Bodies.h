// The body of an element: its solids and meshes as one representation.
//
//   const ElementShape shape = getSolidsAndMeshesFromGRep(*column.getGRep(), session.getCurrentExporter());
//   IFCExportBodyParams measures(placement);
//   const IFCAnyHandle body = exportBodyFromGNodes(session, column, shape, {}, &measures);
//   file.createColumn(..., measures.getLocalPlacement(), file.createProductDefinitionShape({}, {}, {body}), ...);
//
// Bodies are written in the frame of the session, and each item looks like the material that most of it has. A
// transaction is needed.
#pragma once

#include "module/common/ExportTypes.h"
#include "module/export/geometry/ElementShape.h"
#include "module/export/session/ExportSession.h"

class Element;
class IFCExportBodyParams;

struct BodyOptions {
    bool tryExtrusion = true;    // in the directions of the measures
    // Holes through the sides of an extrusion become openings in the measures, which somebody has to write then.
    // Otherwise, such a solid is written with its faces.
    bool separateOpenings = false;
    bool isCoarse = false;                       // curved faces become few triangles
    IFCExportType kind = IFCExportType::None;    // tells its length from its width
};

// Extrusions when all of it consists of them. Else breps when all of it is closed, and otherwise surface models. What
// is repeated is written once in that way, and mapped. Empty, with nothing written, for an empty shape.
//
// The measures, which may be null, hand out what was found. The placement there may move to the body, so that the
// numbers in the file stay small: take it from them afterwards.
IFCAnyHandle exportBodyFromGNodes(ExportSession& session, const Element& element, const ElementShape& shape,
                                  const BodyOptions& options, IFCExportBodyParams* measures);
