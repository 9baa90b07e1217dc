#pragma once

#include "ExporterIFC.h"

class GCurve;

// The curve as it lies on the ground.
std::vector<IFCAnyHandle> createPlanCurves(ExporterIFC& session, const GCurve& curve);

// All grid lines as one IfcGrid. That has lines in two directions; with a single one it is a drawing.
void writeGrids(const ADocument& document, ExporterIFC& session);
