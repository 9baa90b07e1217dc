// What the instances of one symbol share: shapes, which the file has once and shows many times, and a type object.
//
//   const IFCTypeInfo type = getOrCreateFamilyType(session, panel, {IFCExportType::IfcPlate, "CURTAIN_PANEL"});
//   const Trf place = Trf::concatTrf(panel.getTrf(), type.styleTransform);
#pragma once

#include "IFCTypeInfo.h"
#include "module/common/ExportTypes.h"
#include "module/export/session/ExportSession.h"

class FamilyInstance;

// The shapes and measures, without a type object. A mirrored instance has shapes of its own, for placements can't mirror, and so
// has one that was stretched. A record without maps for what has no shape.
IFCTypeInfo getOrCreateSharedShapes(ExportSession& session, const FamilyInstance& instance);

// The same with a type object, if the kind has one.
IFCTypeInfo getOrCreateFamilyType(ExportSession& session, const FamilyInstance& instance, const IFCExportClass& kind);

// The IfcProductDefinitionShape of an instance.
IFCAnyHandle createMappedShape(ExportSession& session, const FamilyInstance& instance, const IFCTypeInfo& type);
