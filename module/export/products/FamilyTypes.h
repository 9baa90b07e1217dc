// What the instances of one symbol share: shapes, which the file has once and shows many times, and a type object.
//
//   const IFCTypeInfo type = getOrCreateFamilyType(exporterIFC, panel, {IFCExportType::IfcPlate, "CURTAIN_PANEL"});
//   const Trf place = Trf::concatTrf(panel.getTrf(), type.styleTransform);
#pragma once

#include "IFCTypeInfo.h"
#include "module/common/ExportTypes.h"

class ExporterIFC;
class FamilyInstance;

// What ExporterIFCUtils::exportSharedShapes gives, with a type object if the kind has one.
IFCTypeInfo getOrCreateFamilyType(ExporterIFC& exporterIFC, const FamilyInstance& instance, const IFCExportClass& kind);
