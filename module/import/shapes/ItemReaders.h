// Which reader takes which kind of representation item. A new reader is declared below and gets its row in
// ItemReaders.cpp.
#pragma once

#include "module/import/shapes/RepresentationReader.h"

// The group is empty when the reader begins, and lost when it fails. A reader that has no place for its shape in the
// target answers kNotImported.
using ItemReader = Err (*)(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);

struct ItemRow {
    IFCEntityType type;    // with its subtypes
    ItemReader read;
    bool fitsInstance = false;    // whether it may be read into an IFCImportInstanceData
};

// Null for a kind that no row has.
const ItemRow* findItemRow(const IFCAnyHandle& item);

// --- the readers ---
Err processIFCMappedItem(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
Err readCurveItem(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
// Goes into a record of extrusions. What that can't take is drawn, if there is a group.
Err processIFCExtrudedAreaSolid(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
Err processIFCRevolvedAreaSolid(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
Err processIFCSurfaceCurveSweptAreaSolid(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
Err readCsgSolid(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
Err processIFCBooleanClippingResult(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
// These need a group; surface models may be the ground of a site, too.
Err processIFCCsgPrimitive(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
Err processIFCFacetedBrep(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
Err processIFCFaceBasedSurfaceModel(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
Err processIFCShellBasedSurfaceModel(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
Err processIFCCurveBoundedPlane(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
Err processIFCSurfaceOfLinearExtrusion(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
// For drawings alone.
Err processIFCTextLiteral(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
Err processIFCAnnotationFillArea(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
Err processIFCGeometricSet(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
Err readPointItem(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target);
