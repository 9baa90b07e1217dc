#include "module/families/Profiles.h"

#include "host/elements/components/Sweeps.h"

static bool isLevel(const CurveLoop& loop) {
    Plane plane;
    return !loop.getPlane(plane) && almostEqual(std::abs(plane.getNorm().z), 1);
}

bool validateForAPI(const ADocument& document, const IFCProfileCreateData& profile, ProfileUse use) {
    std::vector<CurveLoop> loops = profile.loops;
    if (loops.empty()) {
        const auto* symbol = document.getElementAs<FamilySymbol>(profile.familySymbol);
        if (!symbol || getProfileLoopsFromFamSym(*symbol, loops)) return false;
    }
    if (use == ProfileUse::SweptBlend && (loops.size() > 1 || loops[0].numCurves() == 1)) return false;
    return std::ranges::all_of(loops, [](const CurveLoop& loop) { return loop.isValid() && !loop.isOpen() && isLevel(loop); });
}
