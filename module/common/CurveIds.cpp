#include "module/common/CurveIds.h"

static constinit int lastCurveId = 0;

void resetCurveIdCounter() { lastCurveId = 0; }
int nextCurveId() { return ++lastCurveId; }
