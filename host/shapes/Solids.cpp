/*
 * Answers requests for solid operations with a warning and a failure, and leaves the geometry
 * passed in as it was. Only areSolidsDisjoint decides anything, from bounding boxes.
 */
#include "host/shapes/Solids.h"

#include "host/base/Diagnostics.h"

namespace {

Err notBuilt(const char* what) {
    dbgWarn(DbgSeverity::Serious, "%s is not built yet.", what);
    return kSolidFailed;
}

}  // namespace

Err booleanSolidsCopySecondOperand(Geometry&, const Geometry&, BooleanType) { return notBuilt("The boolean of solids"); }
Err cutByPlane(Geometry&, const Plane&) { return notBuilt("Cutting a solid by a plane"); }
Err createRevolvedSolid(const XYZ&, const XYZ&, std::span<const CurveLoop>, double, double, Geometry&, int) {
    return notBuilt("Revolving a profile");
}
Err createSweptSolid(const CurveLoop&, std::span<const CurveLoop>, Geometry&, int) { return notBuilt("Sweeping a profile"); }
Err createSweptBlend(const GCurve&, const CurveLoop&, const CurveLoop&, Geometry&, int) {
    return notBuilt("Sweeping a blend");
}

std::vector<std::unique_ptr<Geometry>> splitVolumes(const Geometry&) {
    notBuilt("Splitting a solid");
    return {};
}

bool areSolidsDisjoint(const Geometry& a, const Geometry& b) {
    Outline boxA, boxB;
    if (a.computeBBoxes(boxA) || b.computeBBoxes(boxB) || !bboxesOverlap(boxA, boxB)) return true;
    notBuilt("Comparing solids whose boxes overlap");
    // Overlapping boxes don't prove contact, so false means "not known to be apart". Balls of
    // radius 1 around (0,0,0) and (1.5,1.5,1.5) are about 2.6 apart, yet their boxes overlap and
    // the answer is false.
    return false;
}
