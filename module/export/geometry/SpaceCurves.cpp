// Curves of the host as they lie in space: plans and axes of products, and lines that stand alone.
#include "ExporterIFC.h"
#include "ExporterIFCUtils.h"
#include "module/common/GeometricEntities.h"
#include "module/common/LocalPlacements.h"
#include "module/export/geometry/CurveLooks.h"
#include "module/export/geometry/FlatCurves.h"
#include "module/export/session/PlacementFrame.h"
#include "module/export/styles/ItemStyles.h"

namespace {

// Lines that follow each other become one polyline, as most of them have been drawn.
class SpaceCurves {
public:
    explicit SpaceCurves(ExportSession& session) : session_(session) {}

    void add(const GCurve& curve) {
        const bool isConic = curve.curveType() == CurveType::Arc || (curve.curveType() == CurveType::Ellipse && !session_.exportAs2x2());
        if (isConic) {
            endPolyline();
            return addConic(static_cast<const GConic&>(curve));
        }
        const std::vector<XYZ> along = curve.evaluateTessPnts();
        if (points_.empty() || !vecAlmostEqual(points_.back(), along.front())) endPolyline(), points_.push_back(along.front());
        points_.insert(points_.end(), along.begin() + 1, along.end());
        if (vecAlmostEqual(points_.back(), points_.front())) endPolyline();
    }

    std::vector<IFCAnyHandle> take() {
        endPolyline();
        return std::move(curves_);
    }

private:
    void endPolyline() {
        std::vector<IFCAnyHandle> corners;
        for (const XYZ& point : std::exchange(points_, {}))
            corners.push_back(createCartesianPoint3D(session_.getFileOwner(), point * session_.getLinearScale()));
        if (corners.size() > 1) curves_.push_back(session_.getFileOwner().createPolyline(corners));
    }

    void addConic(const GConic& conic) {
        const XYZ center = conic.getCenter() * session_.getLinearScale(), normal = conic.getNorm(), x = conic.getXVec();
        curves_.push_back(createConicAt(session_, conic, createAxisFromVecs(session_.getFileOwner(), &center, &normal, &x)));
    }

    ExportSession& session_;
    std::vector<XYZ> points_;    // in feet
    std::vector<IFCAnyHandle> curves_;
};

}  // namespace

std::map<ElementId, GRep> sortCurvesByLook(const GNode& graphics) {
    std::map<ElementId, GRep> sorted;
    const auto add = [&](const GNode& node, const Trf& trf) {
        const auto* const curve = dynamic_cast<const GCurve*>(&node);
        if (!curve || (curve->curveType() == CurveType::Line && !curve->isBound()) || curve->isTooShort()) return;
        if (std::unique_ptr<GCurve> placed = curve->transformed(trf)) sorted[curve->getGStyleId()].attachSubNode(std::move(placed));
    };
    forEachNode(graphics, add, {.viewType = GFilterTestData::Plan});
    return sorted;
}

static std::vector<IFCAnyHandle> writeCurves(ExportSession& session, const GRep& curves, const Trf& toPlacement) {
    SpaceCurves written(session);
    for (int i = 0; i < curves.numSubNodes(); ++i)
        if (const std::unique_ptr<GCurve> placed = static_cast<const GCurve*>(curves.getSubNode(i))->transformed(toPlacement)) written.add(*placed);
    return written.take();
}

void ExporterIFCUtils::addToCurveSets(ExporterIFC& exporterIFC, const GNode& graphics, const IFCAnyHandle& placement, CurveSets& sets) {
    const std::map<ElementId, GRep> sorted = sortCurvesByLook(graphics);
    if (sorted.empty()) return;    // as for most bodies, and the placement takes longer to find out
    ExportSession& session = exporterIFC.getSession();
    const PlacementFrame frame(session, placement);
    Trf toPlacement = getExportTransform(session.getIFCExportInfo());
    toPlacement.origin *= 1 / session.getIFCExportInfo().getScale();
    for (const auto& [look, lines] : sorted) {
        const std::vector<IFCAnyHandle> curves = writeCurves(session, lines, toPlacement);
        if (curves.empty()) continue;
        if (const auto known = sets.find(look); known != sets.end()) {
            // Thousands of lines can be one drawing, so those before them aren't written again.
            const OwnerReturn<EDMSelect> elements = known->second.getAttribute("Elements");
            for (const IFCAnyHandle& curve : curves) elements->asAggregate()->add(curve);
            continue;
        }
        const IFCAnyHandle set = session.getFileOwner().createGeometricCurveSet({curves.begin(), curves.end()});
        setStyleForRepresentationItem(session, {.lines = look}, set);
        sets[look] = set;
    }
}
