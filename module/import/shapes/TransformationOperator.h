// Reads how a mapped item or derived profile moves, rotates, mirrors and scales its content.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ItfGenericError.h"

class IFCImportTrfScope;

// Pushes an IfcCartesianTransformationOperator of any kind, and sets the scope's axis scales. Axes may be missing.
// Fails, and pushes nothing, for other entities and for values that define no coordinate system.
Err processIFCCartesianTransformationOperator(const IFCAnyHandle& transformation, IFCImportTrfScope& scope);
