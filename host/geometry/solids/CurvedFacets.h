// Triangulates curved faces in the parameters of their surfaces. Internal to host/geometry.
#pragma once

#include "host/geometry/solids/Geometry.h"

// Returns the parameters of a ring of points on a face. Around a cylinder, angles continue beyond a full turn instead
// of starting again at 0. `nearAngle` is an angle that the first point should be close to, or NaN. At a pole, where all
// angles meet, u is NaN.
std::vector<UV> unrollRing(const Surface& surface, std::span<const XYZ> ring, double nearAngle);

// Triangulates a curved face. `ringEnds` has the end of each ring in `pointNumbers`, which are indices into `points`.
// If the face is curved in both directions, inner points are appended to `points`. Fails if the face's boundary is
// invalid on the surface.
Err triangulateCurved(const Face& face, std::span<const std::int32_t> pointNumbers,
                      std::span<const std::int32_t> ringEnds, std::vector<XYZ>& points,
                      std::vector<Triangle>& triangles, const TessEpsCntrl& control);
