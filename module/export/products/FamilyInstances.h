// Writes components. The external exporter writes most of them, such as doors and furniture. The module itself only
// writes coverings and parts of other elements, such as panels of curtain walls.
#pragma once

#include "host/base/ItfGenericError.h"
#include "module/common/ExportTypes.h"

class ExporterIFC;
class FamilyInstance;
class IFCProductWrapper;

// Writes a component that is part of another element, with the mapped shapes of its type. Fails if it has no shape.
Err exportFamilyInstanceAsMappedItem(ExporterIFC& exporterIFC, const FamilyInstance& instance,
                                     const IFCExportClass& kind, IFCProductWrapper& wrapper);
