#include "module/import/geometry/Profiles.h"

#include "module/common/IFCDiagnostics.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/import/geometry/Curves.h"
#include "module/import/geometry/LoopOrientation.h"
#include "module/import/geometry/ProfileShapes.h"
#include "module/import/geometry/TransformationOperator.h"
#include "module/import/session/ImportResult.h"
#include "module/import/session/ReadingGuard.h"

namespace {

using ProfileReader = Err(const IFCAnyHandle& profile, ImporterIFC& importer, Arr<CurveLoop>& loops);

Err readClosed(const IFCAnyHandle& profile, ImporterIFC& importer, Arr<CurveLoop>& loops) {
    Arr<IFCAnyHandle> curves{profile.get("OuterCurve")};
    if (profile.isType(IFCEntityType::IfcArbitraryProfileDefWithVoids)) profile.get("InnerCurves", curves);
    for (const IFCAnyHandle& curve : curves)
        if (Err err = processIFCCurve(curve, loops.emplace_back(), importer)) return err;
    return 0;
}

Err readOpen(const IFCAnyHandle& profile, ImporterIFC& importer, Arr<CurveLoop>& loops) {
    return processIFCBoundedCurve(profile.get("Curve"), loops.emplace_back(true), importer);
}

Err readComposite(const IFCAnyHandle&, ImporterIFC&, Arr<CurveLoop>&) {
    dbgWarn("IFC: We do not current directly process IfcCompositeProfileDef.  The calling function must split and act on each "
            "part accordingly.");
    return kNotImported;
}

ProfileReader readDerived;

struct Row {
    IFCEntityType type;
    ProfileReader* read;
};

constexpr Row kReaders[] = {
    {IFCEntityType::IfcArbitraryClosedProfileDef, readClosed},
    {IFCEntityType::IfcArbitraryOpenProfileDef,   readOpen},
    {IFCEntityType::IfcParameterizedProfileDef,   processIFCParameterizedProfileDef},
    {IFCEntityType::IfcDerivedProfileDef,         readDerived},
    {IFCEntityType::IfcCompositeProfileDef,       readComposite},
};

Err readLoops(const IFCAnyHandle& profile, ImporterIFC& importer, Arr<CurveLoop>& loops) {
    for (const Row& row : kReaders) {
        if (!profile.isType(row.type)) continue;
        const ReadingScope reading(importer, Reading::Profile, profile);
        return reading ? row.read(profile, importer, loops) : kNotImported;
    }
    warnUnhandledEntity(profile);
    return kNotImported;
}

Err readDerived(const IFCAnyHandle& profile, ImporterIFC& importer, Arr<CurveLoop>& loops) {
    IFCImportTrfScope scope(nullptr, importer.getImportInfo(), kTolerance);
    if (Err err = processIFCCartesianTransformationOperator(profile.get("Operator"), scope)) return err;
    return readLoops(profile.get("ParentProfile"), importer, loops);
}

}  // namespace

Err processIFCProfileDef(const IFCAnyHandle& profile, const XYZ& normal, ImporterIFC& importer, Arr<CurveLoop>& loops) {
    Arr<CurveLoop> added;
    if (Err err = readLoops(profile, importer, added)) return err;
    bool isAnyOpen = false;
    for (CurveLoop& loop : added) {
        isAnyOpen |= loop.isOpen();
        const bool isOuter = &loop == &added.front();
        if (loop.isOpen()) continue;
        if (Err err = orientCurveLoop(loop, isOuter ? LoopDirection::CounterClockwise : LoopDirection::Clockwise, &normal)) return err;
    }
    std::move(added.begin(), added.end(), std::back_inserter(loops));
    const bool isMeantOpen = profile.isType(IFCEntityType::IfcArbitraryOpenProfileDef);
    return isAnyOpen && !isMeantOpen ? kOpenProfile : 0;
}
