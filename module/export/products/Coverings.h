#pragma once

#include "host/base/AString.h"
#include "host/base/ItfGenericError.h"

class ExporterIFC;
class FamilyInstance;
class IFCProductWrapper;

// An IfcCovering with its property set. The type is the literal of an export table; what users say of the element counts for more.
Err exportCoveringElement(ExporterIFC& exporterIFC, const FamilyInstance& instance, const AString& predefinedType, IFCProductWrapper& wrapper);
