// Writes what the instances of a symbol share: shapes, which are written once and mapped, and a type object.
//
//   const IFCTypeInfo type = getOrCreateFamilyType(exporterIFC, panel, {IFCExportType::IfcPlate, "CURTAIN_PANEL"});
//   const Trf place = Trf::concatTrf(panel.getTrf(), type.styleTransform);
#pragma once

#include "IFCTypeInfo.h"
#include "module/common/ExportTypes.h"

class ExporterIFC;
class FamilyInstance;

// Returns the result of ExporterIFCUtils::exportSharedShapes, with a type object if there is a 3D shape and the class
// has type objects.
IFCTypeInfo getOrCreateFamilyType(ExporterIFC& exporterIFC, const FamilyInstance& instance, const IFCExportClass& kind);
