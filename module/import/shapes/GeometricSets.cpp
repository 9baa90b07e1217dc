// Loose curves and points: the plan of a door, the contours of a site.
#include "host/base/Err.h"
#include "module/common/NamedAttributes.h"
#include "module/import/session/ImportInfoIFC.h"
#include "module/import/session/ImportSession.h"
#include "module/import/shapes/ImportData.h"
#include "module/import/shapes/ItemReaders.h"
#include "module/import/shapes/curves/Points.h"

namespace {

// The loop of a curve record holds one item; a set has them all in one.
void collectCurves(IFCImportCurveData& record, std::unique_ptr<CurveLoop>& all) {
    if (!record.getCurveLoop()) return;
    if (!all) all = std::make_unique<CurveLoop>(true);
    while (!record.getCurveLoop()->isEmpty()) all->append(record.getCurveLoop()->removeCurveFromLoop(0));
}

}  // namespace

Err processIFCGeometricSet(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target) {
    ShapeTarget inside = target;
    if (IFCImportSiteDataArr* sites = target.record ? target.record->asIFCImportSiteDataArr() : nullptr) inside.record = &sites->addSiteData();
    IFCImportCurveData* const curves = target.record ? target.record->asIFCImportCurveData() : nullptr;
    std::unique_ptr<CurveLoop> all;
    Err failure = kEmptyShape;
    int read = 0;
    for (const IFCAnyHandle& element : getElements(item)) {
        const Err err = processIFCRepresentationItem(element, session, inside);
        if (err == kImportCancelled) return err;
        if (err == kNotImported && (!target.record || target.record->warnOnNotFound())) session.getWarnings().warnNotImported(element);
        if (err) failure = err;
        else if (++read; curves) collectCurves(*curves, all);
    }
    if (all) {
        all->updateCurveLoopOpenStatus();
        curves->setCurveLoop(std::move(all));
    }
    return read > 0 ? 0 : failure;
}

Err readPointItem(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target) {
    IFCImportSiteData* const site = target.record ? target.record->asIFCImportSiteData() : nullptr;
    XYZ point;
    if (!site || processIFCCartesianPoint(item, session.getImportInfoIFC(), point)) return kNotImported;
    site->addPoint(point);
    return 0;
}
