// Writes the body of an element, its solids and meshes, as one representation.
//
//   const ElementShape shape = getSolidsAndMeshesFromGRep(*column.getGRep(), session.getCurrentExporter());
//   IFCExportBodyParams measures(placement);
//   const IFCAnyHandle body = exportBodyFromGNodes(session, column, shape, {}, &measures);
//   file.createColumn(..., measures.getLocalPlacement(), file.createProductDefinitionShape({}, {}, {body}), ...);
//
// Bodies are written in the session's current frame. Each item has one material, usually the most frequent one of its
// solid. A transaction is needed.
#pragma once

#include "module/common/ExportTypes.h"
#include "module/export/geometry/ElementShape.h"
#include "module/export/session/ExportSession.h"

class Element;
class IFCExportBodyParams;

struct BodyOptions {
    bool tryExtrusion = true;    // IFCExportBodyParams::setDirectionsToTry can restrict the directions
    // Allows extrusions with holes through their sides. The holes become openings in the measures, and the caller must
    // write them.
    bool separateOpenings = false;
    bool isCoarse = false;                       // curved faces become few triangles
    IFCExportType kind = IFCExportType::None;    // decides how the body is extruded and measured
};

// Writes extrusions if the whole shape consists of them, otherwise breps if all of it is closed, and surface models if
// not. Repeated shapes are written once, and mapped. Returns an empty handle for an empty shape.
//
// The measures, which may be null, receive the dimensions and openings of the body. Their placement may move to the
// body, to keep the numbers in the file small, so callers must read it from the measures afterwards.
IFCAnyHandle exportBodyFromGNodes(ExportSession& session, const Element& element, const ElementShape& shape,
                                  const BodyOptions& options, IFCExportBodyParams* measures);
