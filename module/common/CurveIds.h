// The numbers by which faces remember the curves that they were made from. They count on through an import or export.
#pragma once

void resetCurveIdCounter();    // the next one is 1
int nextCurveId();
