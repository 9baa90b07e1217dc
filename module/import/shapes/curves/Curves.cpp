#include "module/import/shapes/curves/Curves.h"

#include "host/base/Diagnostics.h"
#include "host/base/Err.h"
#include "module/common/DebugSwitches.h"
#include "module/common/EntityRows.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ReadingGuard.h"
#include "module/import/shapes/curves/CurveReaders.h"

namespace {

struct CurveKind {
    IFCEntityType type;
    IFCCurveReader* read;
};

constexpr CurveKind kCurveKinds[] = {
    {IFCEntityType::IfcPolyline, processIFCPolyline},
    {IFCEntityType::IfcTrimmedCurve, processIFCTrimmedCurve},
    {IFCEntityType::IfcCompositeCurve, processIFCCompositeCurve},
    {IFCEntityType::IfcLine, readUntrimmedCurve},
    {IFCEntityType::IfcCircle, readUntrimmedCurve},
    {IFCEntityType::IfcEllipse, readUntrimmedCurve},
    {IFCEntityType::IfcOffsetCurve2D, readOffsetCurve},
    {IFCEntityType::IfcOffsetCurve3D, readOffsetCurve},
};

}    // namespace

Err processIFCCurve(const IFCAnyHandle& curve, CurveLoop& loop, ImportSession& session) {
    const CurveKind* const row = findRow(kCurveKinds, curve);
    if (!row) {
        warnUnhandledEntity(curve);
        return 1;
    }
    const ReadingScope reading(session, Reading::Curve, curve);
    if (!reading) return 1;
    if (Err err = row->read(curve, loop, session)) return err;
    if (loop.isEmpty()) return kDegenerateCurve;

    for (int i = 0; i < loop.numCurves(); ++i) {
        if (!vecIsFinite(loop[i].getEnd(0)) || !vecIsFinite(loop[i].getEnd(1))) return kNotImported;
        loop[i].setId(i);
    }
    const bool isEndless = loop.first()->curveType() == CurveType::Line && !loop.first()->isBound();
    if (isEndless) loop.setIsOpen(true);
    else loop.updateCurveLoopOpenStatus();
    if (DebugSwitches::ExtraIFCChecks.isSet() && curve.isType(IFCEntityType::IfcBoundedCurve) && !loop.isValid())
        dbgWarn("IFC: Error creating CurveLoop for %s (#%d)", curve.getTypeName(), curve.stepId());
    return 0;
}

Err processIFCBoundedCurve(const IFCAnyHandle& curve, CurveLoop& loop, ImportSession& session) {
    if (curve.isType(IFCEntityType::IfcBoundedCurve)) return processIFCCurve(curve, loop, session);
    warnUnhandledEntity(curve);
    return 1;
}
