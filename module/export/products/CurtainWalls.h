// Curtain walls, curtain systems and glazed roofs: a whole without a shape, and its panels and mullions.
#pragma once

#include "host/base/ItfGenericError.h"

class ExporterIFC;
class HostObj;
class IFCProductWrapper;

// A wall or anything else that stands in for a panel can't be written as a part: then the whole has one body. Fails, and writes
// nothing, for what has no curtain grid or nothing to show.
Err exportCurtainContainer(ExporterIFC& exporterIFC, const HostObj& host, IFCProductWrapper& wrapper);
