// Texts, filled regions and lines that belong to a view, as annotations of the file. They need a transaction.
//
//   IFCAnyHandle annotation;
//   IFCLevelInfo* storey = nullptr;
//   if (Err err = createTextAnnotation(session, note, annotation, storey)) return err;
//   if (storey) storey->relatedElements.insert(annotation);
#pragma once

#include "module/export/session/ExportSession.h"

class Element;
class FilledRegion;
class IFCProductWrapper;
class Plane;
class TextNote;

// Hands out the storey that the text is placed on, null without one. Fails for an empty text, and for one without a type.
Err createTextAnnotation(ExportSession& session, const TextNote& note, IFCAnyHandle& annotation, IFCLevelInfo*& storey);

// An annotation for each outer loop, with the holes in it. Fails for a region that isn't closed.
Err exportFilledRegion(ExportSession& session, const FilledRegion& region, IFCProductWrapper& wrapper);

struct CurveAnnotationInfo {
    ElementId category;                         // says the layer that the curve is drawn on
    ExportSession::CurveAnnotationKey key;        // finds the annotation again; a later one takes its place
    IFCLevelInfo* storey = nullptr;             // gets the annotation
};
// Of a curve that was written in the coordinates of the plane. The placement is moved there. Exporters give level planes as they
// lie above their storey, and all others as they stand in the model. Empty, with nothing written, for no curve and in a file without drawings.
IFCAnyHandle createCurveAnnotation(ExportSession& session, const Element& element, const IFCAnyHandle& curve, const Plane& plane,
                                   const IFCAnyHandle& placement, const CurveAnnotationInfo& info);
