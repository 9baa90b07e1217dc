// Triangles of curved faces, made in the surface's own parameters. For host/geometry itself.
#pragma once

#include "host/geometry/solids/Geometry.h"

// The places of a ring of points on a face. Around a cylinder they go on where the angle starts again; `near` is an
// angle that the first point shall be close to, or no number. At a pole, u is no number: all angles meet there.
std::vector<UV> unrollRing(const Surface& surface, std::span<const XYZ> ring, double near);

// `rings` says where each ring of `numbers` ends; the numbers are places in `points`. Inner points are appended there
// when the face bends both ways. Fails when its boundary makes no sense on the surface.
Err triangulateCurved(const Face& face, std::span<const std::int32_t> numbers, std::span<const std::int32_t> rings,
                      std::vector<XYZ>& points, std::vector<Triangle>& triangles, const TessEpsCntrl& control);
