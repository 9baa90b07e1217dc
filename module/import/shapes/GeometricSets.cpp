// Reads sets of loose curves, points and surfaces, such as the plan of a door or the contours of a site.
#include "host/base/Err.h"
#include "module/common/NamedAttributes.h"
#include "module/import/session/ImportInfoIFC.h"
#include "module/import/session/ImportSession.h"
#include "module/import/shapes/ImportData.h"
#include "module/import/shapes/ItemReaders.h"
#include "module/import/shapes/curves/Points.h"

Err processIFCGeometricSet(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target) {
    ShapeTarget elementTarget = target;
    auto* const terrain = dynamic_cast<IFCImportSiteDataArr*>(target.record);
    if (terrain) elementTarget.record = &terrain->pieces.emplace_back();
    auto* const curves = dynamic_cast<IFCImportCurveData*>(target.record);
    CurveLoop allCurves(true);
    Err failure = 0;
    int readCount = 0;
    for (const IFCAnyHandle& element : getElements(item)) {
        const Err err = processIFCRepresentationItem(element, session, elementTarget);
        if (err == kImportCancelled) return err;
        if (err == kDegenerateCurve) continue;    // a curve without length is no loss
        if (err == kNotImported && (!target.record || target.record->warnOnNotFound()))
            session.getWarnings().warnNotImported(element);
        if (err) {
            failure = err;
            continue;
        }
        ++readCount;
        // The record holds the curves of only one item, so they are collected here.
        while (curves && !curves->loop.isEmpty()) allCurves.append(curves->loop.removeCurveFromLoop(0));
    }
    if (!allCurves.isEmpty()) {
        allCurves.updateCurveLoopOpenStatus();
        curves->loop = std::move(allCurves);
    }
    if (terrain && readCount == 0) terrain->pieces.pop_back();
    return readCount > 0 ? 0 : failure;
}

Err readPointItem(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target) {
    auto* const site = dynamic_cast<IFCImportSiteData*>(target.record);
    XYZ point;
    if (!site || processIFCCartesianPoint(item, session.getImportInfoIFC(), point)) return kNotImported;
    site->points.push_back(point);
    return 0;
}
