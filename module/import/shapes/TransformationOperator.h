// How a mapped item or a derived profile moves, turns, mirrors and scales what it shows.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ItfGenericError.h"

class IFCImportTrfScope;

// Pushes an IfcCartesianTransformationOperator of any kind, and tells the scope its scales. Axes that aren't given
// follow from the others. Fails, and pushes nothing, for axes that give no frame.
Err processIFCCartesianTransformationOperator(const IFCAnyHandle& op, IFCImportTrfScope& scope);
