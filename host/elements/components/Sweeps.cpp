#include "host/elements/components/Sweeps.h"

#include "host/elements/components/Family.h"
#include "host/elements/sketch/Sketch.h"
#include "host/geometry/solids/Solids.h"

RevolutionElem::~RevolutionElem() = default;
ProfileRefPlane::~ProfileRefPlane() = default;
SweepElem::~SweepElem() = default;
SweptBlendElem::~SweptBlendElem() = default;

// --- RevolutionElem --------------------------------------------------------------------------------------

void RevolutionElem::setAngle(int end, double angle) {
    change();
    angles_[end] = angle;
}

Err RevolutionElem::setAxisOfRotation(ElementId curveElem) {
    const auto* axis = getDocument()->getElementAs<CurveElem>(curveElem);
    if (!axis || !axis->getCurve() || axis->getCurve()->curveType() != CurveType::Line) return 1;
    change();
    axisId_ = curveElem;
    return 0;
}

// The axis may be drawn in the sketch, too, where it closes no loop.
Err RevolutionElem::checkSketchValidity() const {
    const Err err = checkSketch(getSketch(0));
    return err == kSketchOpen ? 0 : err;
}

Err RevolutionElem::makeSolid(Geometry& solid) const {
    const Sketch* sketch = getSketch(0);
    const auto* axis = getDocument()->getElementAs<CurveElem>(axisId_);
    std::vector<CurveLoop> loops;
    if (!sketch || !axis || sketch->getCurveLoops(loops)) return kSketchEmpty;
    const CurvePoint start = axis->getCurve()->evaluate(0, true);
    return createRevolvedSolid(start.point, start.tangent, loops, angles_[0], angles_[1], solid, getId().asInt());
}

void RevolutionElem::listParents(std::vector<ElementId>& parents) const {
    GenSweep::listParents(parents);
    parents.push_back(axisId_);
}

// --- profiles --------------------------------------------------------------------------------------------

namespace {

// Across a path that is drawn on a plane.
Plane getPlaneAcross(const CurvePoint& at, const XYZ& up) {
    // An upright path would leave nothing for the y axis to stand on.
    const XYZ y = vecsAreParallel(up, at.tangent) ? vecAnyNormalTo(at.tangent) : up;
    const XYZ x = vecNormalized(vecCross(y, at.tangent));
    return {x, vecCross(at.tangent, x), at.tangent, at.point};
}

void listParentsOf(const SweepProfile& profile, std::vector<ElementId>& parents) {
    parents.insert(parents.end(), {profile.sketchId, profile.symbolId});
}

Err placeLoops(const ADocument& document, const SweepProfile& profile, const CurvePoint& at, const XYZ& up, std::vector<CurveLoop>& loops) {
    if (Err err = profile.getLoops(document, loops)) return err;
    for (CurveLoop& loop : loops)
        if (Err err = loop.transform(getPlaneAcross(at, up).getTrf())) return err;
    return 0;
}

}  // namespace

Plane ProfileRefPlane::getPlane() const {
    const auto* element = getDocument() ? getDocument()->getElementAs<CurveElem>(curveId_) : nullptr;
    if (!element || !element->getCurve()) return {};
    const auto* drawnOn = getDocument()->getElementAs<SketchPlane>(element->getSketchPlaneId());
    return getPlaneAcross(element->getCurve()->evaluate(position_, true), drawnOn ? drawnOn->getZVector() : XYZ(0, 0, 1));
}

void ProfileRefPlane::listParents(std::vector<ElementId>& parents) const {
    DatumPlane::listParents(parents);
    parents.push_back(curveId_);
}

Err SweepProfile::getLoops(const ADocument& document, std::vector<CurveLoop>& loops) const {
    Trf toOwnPlane;
    if (const auto* sketch = document.getElementAs<Sketch>(sketchId)) {
        toOwnPlane = sketch->getPlane().getTrf().getInverse();
        if (sketch->getCurveLoops(loops) || loops.empty()) return kSketchEmpty;
    } else {
        const auto* symbol = document.getElementAs<FamilySymbol>(symbolId);
        if (!symbol || getProfileLoopsFromFamSym(*symbol, loops)) return kSketchEmpty;
        toOwnPlane = Trf::rotation({0, 0, 1}, angle);
        if (isFlipped) toOwnPlane.x = -toOwnPlane.x;
        toOwnPlane.origin = {offset.u, offset.v, 0};
    }
    for (CurveLoop& loop : loops)
        if (Err err = loop.transform(toOwnPlane)) return err;
    return 0;
}

Err getProfileLoopsFromFamSym(const FamilySymbol& symbol, std::vector<CurveLoop>& loops) {
    const Family* family = symbol.getSymbolFamily();
    if (!family) return 1;
    std::vector<std::unique_ptr<GCurve>> curves;
    for (ElementId id : family->getContents())
        if (const auto* element = symbol.getDocument()->getElementAs<CurveElem>(id); element && element->getCurve())
            curves.push_back(element->getCurve()->copy());
    const std::size_t before = loops.size();
    chainCurves(std::move(curves), loops);
    return loops.size() > before ? 0 : 1;
}

// --- along a path ----------------------------------------------------------------------------------------

SweepElem::SweepElem(ElementId pathSketch, const SweepProfile& profile) : ElementKind(std::vector{pathSketch}), profile_(profile) {}

void SweepElem::setProfile(const SweepProfile& profile) {
    change();
    profile_ = profile;
}

namespace {

// A path is one chain, closed or not.
Err getPath(const Sketch* sketch, CurveLoop& path) {
    std::vector<CurveLoop> closed, open;
    if (!sketch || sketch->getCurveLoops(closed, &open) || closed.size() + open.size() != 1) return kSketchEmpty;
    path = std::move(closed.empty() ? open[0] : closed[0]);
    return 0;
}

}  // namespace

Err SweepElem::checkSketchValidity() const {
    CurveLoop path;
    std::vector<CurveLoop> loops;
    const Err err = getPath(getSketch(0), path);
    return err ? err : profile_.getLoops(*getDocument(), loops);
}

Err SweepElem::makeSolid(Geometry& solid) const {
    CurveLoop path;
    std::vector<CurveLoop> loops;
    if (Err err = getPath(getSketch(0), path)) return err;
    if (Err err = placeLoops(*getDocument(), profile_, path.first()->evaluate(0, true), getSketch(0)->getNorm(), loops)) return err;
    return createSweptSolid(path, loops, solid, getId().asInt());
}

void SweepElem::listParents(std::vector<ElementId>& parents) const {
    GenSweep::listParents(parents);
    listParentsOf(profile_, parents);
}

SweptBlendElem::SweptBlendElem(ElementId pathSketch, const SweepProfile& start, const SweepProfile& end)
    : ElementKind(std::vector{pathSketch}), profiles_{start, end} {}

Err SweptBlendElem::checkSketchValidity() const {
    CurveLoop path;
    std::vector<CurveLoop> loops;
    if (Err err = getPath(getSketch(0), path)) return err;
    if (path.numCurves() != 1) return kSketchCurveRefused;
    for (const SweepProfile& profile : profiles_)
        if (Err err = profile.getLoops(*getDocument(), loops)) return err;
    return loops.size() == 2 ? 0 : kSketchCurveRefused;
}

Err SweptBlendElem::makeSolid(Geometry& solid) const {
    CurveLoop path;
    std::vector<CurveLoop> ends[2];
    if (Err err = checkSketchValidity()) return err;
    if (Err err = getPath(getSketch(0), path)) return err;
    for (int end = 0; end < 2; ++end)
        if (Err err = placeLoops(*getDocument(), profiles_[end], path.first()->evaluate(end, true), getSketch(0)->getNorm(), ends[end])) return err;
    return createSweptBlend(*path.first(), ends[0][0], ends[1][0], solid, getId().asInt());
}

void SweptBlendElem::listParents(std::vector<ElementId>& parents) const {
    GenSweep::listParents(parents);
    for (const SweepProfile& profile : profiles_) listParentsOf(profile, parents);
}
