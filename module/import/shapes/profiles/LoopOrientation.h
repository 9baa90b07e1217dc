// Sets the direction of outlines, and splits full circles.
#pragma once

#include <span>

#include "host/geometry/curves/CurveLoop.h"

// Makes the loop run counter-clockwise or clockwise about the normal, and first splits a full circle into two halves.
// Without a normal, that of the loop's plane is used; fails if it has none. `reversed` returns whether the loop was
// reversed.
enum class LoopDirection { CounterClockwise, Clockwise };
Err orientCurveLoop(CurveLoop& loop, LoopDirection wanted, const XYZ* normal = nullptr, bool* reversed = nullptr);

// Splits a loop that is one full circle or ellipse into two halves, since sketches and sweeps need corners.
void splitFullCircleLoop(CurveLoop& loop);
void normalizeFullCircleLoops(std::span<CurveLoop> loops);
