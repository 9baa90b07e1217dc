// Which way outlines run, and full circles among them.
#pragma once

#include <span>

#include "host/geometry/curves/CurveLoop.h"

// Turns the loop counter-clockwise, or clockwise, about the normal, and a full circle into two halves first. Without a
// normal it is that of the loop's plane. Fails for a loop that has no plane then. Hands out whether the loop was
// turned.
enum class LoopDirection { CounterClockwise, Clockwise };
Err orientCurveLoop(CurveLoop& loop, LoopDirection wanted, const XYZ* normal = nullptr, bool* reversed = nullptr);

// A loop that is one full circle or ellipse becomes two halves: sketches and sweeps want corners to hold on to.
void splitFullCircleLoop(CurveLoop& loop);
void normalizeFullCircleLoops(std::span<CurveLoop> loops);
