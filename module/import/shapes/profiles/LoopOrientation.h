// Sets the direction of outlines, and splits full circles.
#pragma once

#include <span>

#include "host/geometry/curves/CurveLoop.h"

enum class LoopDirection { CounterClockwise, Clockwise };
// Makes the loop run counter-clockwise or clockwise about the normal, and first splits a full circle or ellipse into
// two halves.
void orientCurveLoop(CurveLoop& loop, LoopDirection wanted, const XYZ& normal);

// Splits a loop that is one full circle or ellipse into two halves.
void splitFullCircleLoop(CurveLoop& loop);
void normalizeFullCircleLoops(std::span<CurveLoop> loops);
