// Cuts of a wall or room by planes, for example under a roof. If they only reduce its height, or give a straight wall
// another outline in elevation, they become part of its shape.
#pragma once

#include "module/import/shapes/solids/ExtrusionData.h"

// Removes unbounded half-spaces whose plane is perpendicular to the extrusion from the list, and shortens the body
// instead.
void applyPerpendicularCuts(IFCExtrusion& body, std::vector<IFCExtrusion>& cuts);

// Returns the outline of the cut body, seen from the side with the given normal, and clears the cuts. Returns nothing,
// and keeps the cuts, if there are none, or if they can't be replaced by an outline.
std::optional<CurveLoop> replaceCutsByOutline(const IFCExtrusion& body, const XYZ& sideNormal,
                                              std::vector<IFCExtrusion>& cuts);

// Extends the half-spaces among the cuts, because users may make the wall longer, higher or thicker.
void extendCutsBeyondWall(const IFCExtrusion& body, const GCurve& locationLine, std::vector<IFCExtrusion>& cuts);
