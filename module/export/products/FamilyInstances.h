// Components: doors, furniture, panels of curtain walls. The external exporter writes nearly all of them; here are
// coverings and parts of something else, which the module writes by itself.
#pragma once

#include "host/base/ItfGenericError.h"
#include "module/common/ExportTypes.h"

class ExporterIFC;
class FamilyInstance;
class IFCProductWrapper;

// One component that is part of something else: an element that shows the shapes of its type. Fails for
// what has no shape.
Err exportFamilyInstanceAsMappedItem(ExporterIFC& exporterIFC, const FamilyInstance& instance,
                                     const IFCExportClass& kind, IFCProductWrapper& wrapper);
