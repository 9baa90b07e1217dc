// The readers of representation items. A new one is declared below and gets a row in ItemReaders.cpp.
#pragma once

#include "module/import/shapes/RepresentationReader.h"

// The target's group is empty when a reader starts, and discarded when it fails. A reader fails if the target has no
// use for its shape.
using ItemReader = Err (*)(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);

struct ItemRow {
    IFCEntityType type;    // including its subtypes
    ItemReader read;
    bool canBecomeInstance = false;    // whether such an item may be read into an IFCImportInstanceData
};

// Returns null for unsupported kinds.
const ItemRow* findItemRow(const IFCAnyHandle& item);

// --- the readers ---
Err processIFCMappedItem(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
Err readCurveItem(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
// If the target's record is for extrusions, these readers may add the solid to it. Otherwise, they add it to the group,
// if there is one.
Err processIFCExtrudedAreaSolid(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
Err readCsgSolid(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
// This one reads every IfcBooleanResult: unions and intersections as well as clippings.
Err processIFCBooleanClippingResult(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
// These readers need a target with a group. There are two exceptions: bodies of faces can also fill a record of
// extrusions, and surface models can fill the record of a site.
Err processIFCRevolvedAreaSolid(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
Err processIFCSurfaceCurveSweptAreaSolid(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
Err processIFCCsgPrimitive(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
Err processIFCFacetedBrep(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
Err processIFCFaceBasedSurfaceModel(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
Err processIFCShellBasedSurfaceModel(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
Err processIFCCurveBoundedPlane(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
Err processIFCSurfaceOfLinearExtrusion(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
// Annotations, loose curves and points.
Err processIFCTextLiteral(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
Err processIFCAnnotationFillArea(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
Err processIFCGeometricSet(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
Err readPointItem(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
