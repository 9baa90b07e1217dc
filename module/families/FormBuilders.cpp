#include "host/base/Diagnostics.h"
#include "host/document/model/Transaction.h"
#include "host/elements/components/Sweeps.h"
#include "host/elements/sketch/Sketch.h"
#include "module/families/FormBuilders.h"
#include "module/families/Profiles.h"
#include "module/import/shapes/profiles/LoopOrientation.h"

// --- blends ----------------------------------------------------------------------------------------------------------

namespace {

constexpr double kThinnestBlend = 1. / 192;    // a sixteenth of an inch, as for extrusions

// Draws one end of a blend. Both ends are drawn on the same plane, and the blend stores the height of each.
Err drawBlendEnd(CurveLoop loop, Sketch* sketch, BlendElem& blend, int end) {
    const Plane plane = sketch->getPlane();
    const double height = plane.signedDistance(loop.first()->getEnd(0));
    loop.move(plane.getNorm() * -height);
    blend.setSketchId(end, sketch->getId());
    blend.setBlendParam(end, height);
    sketch->setUserId(blend.getId());
    return addCurveLoopToSketch(loop, *sketch);
}

}    // namespace

Err createGenSweepFromBlendData(ADocument& document, ElementId family, const IFCImportBlendData& record,
                                const GenSweepOptions& options, GenSweep*& made) {
    Plane bottomPlane, topPlane;
    if (!record.bottom.isValid() || !record.top.isValid() || record.bottom.getPlane(bottomPlane) ||
        record.top.getPlane(topPlane))
        return kFamilyUnchanged;
    if (!almostEqual(vecDot(bottomPlane.getNorm(), topPlane.getNorm()), 1)) return kFamilyUnchanged;
    if (!(distPointToPlane(topPlane.getOrigin(), bottomPlane) >= kThinnestBlend)) return kFamilyUnchanged;
    Transaction transaction(document, "Make a blend");
    BlendElem& blend = document.add(std::make_unique<BlendElem>(ElementId()));
    blend.setVtxConnections(record.connections);
    for (int end = 0; end < 2; ++end) {
        const bool hasPlane = record.sketchPlane.isValid();
        Sketch* sketch = hasPlane ? createSketchOnPlane(document, record.sketchPlane)
                                  : createSketchForCurveLoops(document, {}, &bottomPlane);
        if (!sketch) return kBadInput;
        if (Err err = drawBlendEnd(end == 0 ? record.bottom : record.top, sketch, blend, end)) return err;
    }
    if (Err err = addGenSweepToFamily(blend, family, options)) return err;
    transaction.commit();
    made = &blend;
    return 0;
}

// --- revolutions -----------------------------------------------------------------------------------------------------

Err createGenSweepFromRevolveData(ADocument& document, ElementId family, const IFCImportRevolveData& record,
                                  const GenSweepOptions& options, GenSweep*& made) {
    if (record.loops.empty() || !(record.end > record.start + 1e-9) || !std::isfinite(record.end - record.start))
        return kBadInput;
    Transaction transaction(document, "Make a revolution");
    Sketch* sketch = createSketchOnPlane(document, record.sketchPlane);
    if (!sketch) return kBadInput;
    for (const CurveLoop& loop : record.loops)
        if (Err err = addCurveLoopToSketch(loop, *sketch)) return err;
    // The axis may coincide with a side of the outline. It is drawn last, so that the search for loops finds that side
    // first.
    GLine axis = record.axis;
    if (!axis.isBound()) axis.boundCurve(0, 1);
    const CurveElem* axisElement = sketch->addCurve(axis);
    RevolutionElem& revolution =
        document.add(std::make_unique<RevolutionElem>(sketch->getId(), record.start, record.end));
    if (!axisElement || revolution.setAxisOfRotation(axisElement->getId())) return kFamilyUnchanged;
    sketch->setUserId(revolution.getId());
    if (Err err = addGenSweepToFamily(revolution, family, options)) return err;
    transaction.commit();
    made = &revolution;
    return 0;
}

// --- sweeps and swept blends -----------------------------------------------------------------------------------------

namespace {

std::optional<Plane> findPlane(const ADocument& document, ElementId id) {
    if (const auto* datum = document.getElementAs<DatumPlane>(id)) return datum->getPlane();
    if (const auto* plane = document.getElementAs<SketchPlane>(id)) return plane->getPlane();
    return {};
}

// Creates the sketch on the given plane, or parallel to it at the path's height. A path that is a single line must lie
// on the given plane.
Sketch* createSketchForPath(ADocument& document, ElementId planeId, const CurveLoop& path) {
    const std::optional<Plane> plane = findPlane(document, planeId);
    const bool isLine = path.numCurves() == 1 && path.first()->curveType() == CurveType::Line;
    const double height = plane && !isLine ? plane->signedDistance(path.first()->getEnd(0)) : 0;
    if (almostEqual(height, 0)) return createSketchOnPlane(document, planeId);
    const Plane pathPlane = plane->transformedPlane(Trf::translation(plane->getNorm() * height));
    return createSketchForCurveLoops(document, {}, &pathPlane);
}

// Draws the path, whose curves must be connected and coplanar. Without a sketch plane, the path consists of the picked
// edges and curves.
Err drawPath(ADocument& document, const IFCImportPath& record, SweepPath& path) {
    if (!record.sketchPlane.isValid()) {
        path.pickedCurves = record.pickedCurves;
        return 0;
    }
    CurveLoop curves = record.curves;
    if (curves.isEmpty() || curves.flipCurvesToMakeContinuous()) return kBadInput;
    Sketch* const sketch = createSketchForPath(document, record.sketchPlane, curves);
    if (!sketch || addCurveLoopToSketch(curves, *sketch)) return kBadInput;
    path.sketchId = sketch->getId();
    return 0;
}

// The position of a profile on the path: the index of a curve, and the position on it, from 0 (start) to 1 (end).
struct PathPosition {
    int curveIndex = 0;
    double fraction = 0;
};

// Draws the loops of a profile in a new sketch perpendicular to the path. `drawn` receives the new plane and sketch. A
// profile from a family isn't drawn, only referred to.
Err drawProfile(ADocument& document, const IFCProfileCreateData& record, const SweepPath& path,
                const PathPosition& profilePosition, std::vector<Element*>& drawn, SweepProfile& profile) {
    if (record.getDoUseSymbol()) {
        profile = {.symbolId = record.familySymbol,
                   .offset = record.offset,
                   .angle = record.angle,
                   .isFlipped = record.isFlipped};
        return 0;
    }
    ProfileRefPlane& profilePlane =
        document.add(std::make_unique<ProfileRefPlane>(path, profilePosition.curveIndex, profilePosition.fraction));
    profilePlane.setOwnerFamilyId(document.getOwnerFamilyId());
    for (const auto axis : {ProfileCentrePlane::X, ProfileCentrePlane::Y})
        document.add(std::make_unique<ProfileCentrePlane>(profilePlane.getId(), axis))
            .setOwnerFamilyId(document.getOwnerFamilyId());
    Sketch* sketch = createSketchOnPlane(document, profilePlane.getId());
    for (CurveLoop loop : record.loops) {
        splitFullCircleLoop(loop);    // blends need corners
        loop.move({0, 0, -loop.first()->getEnd(0).z});
        loop.place(profilePlane.getPlane().getTrf());
        if (Err err = addCurveLoopToSketch(loop, *sketch)) return err;
    }
    drawn.insert(drawn.end(), {&profilePlane, sketch});
    profile.sketchId = sketch->getId();
    profile.drawnOn = profilePlane.getPlane();
    return 0;
}

// Lets the form use the elements that were drawn for it, so that they are deleted with it.
void assignToForm(ADocument& document, const SweepPath& path, const std::vector<Element*>& drawn, ElementId form) {
    if (auto* sketch = document.getElementAs<Sketch>(path.sketchId)) sketch->setUserId(form);
    for (Element* element : drawn) {
        if (auto* sketch = dynamic_cast<Sketch*>(element)) sketch->setUserId(form);
        if (auto* plane = dynamic_cast<ProfileRefPlane*>(element)) plane->setUserId(form);
    }
}

}    // namespace

Err createGenSweepFromSweepData(ADocument& document, ElementId family, const IFCImportSweepData& record,
                                const GenSweepOptions& options, GenSweep*& made) {
    if (!validateForAPI(document, record.profile, ProfileUse::Sweep)) return kBadInput;
    Transaction transaction(document, "Make a sweep");
    SweepPath path;
    CurveLoop curves;
    XYZ up;
    Plane plane;
    if (Err err = drawPath(document, record.path, path)) return err;
    if (path.getCurves(document, curves, up)) return kBadInput;
    PathPosition profilePosition{record.pathCurveIndex, (static_cast<int>(record.position) - 1) / 2.};
    if (profilePosition.curveIndex < 0 || profilePosition.curveIndex >= curves.numCurves()) {
        dbgWarn("IFC: ProfileCurveIndex doesn't fall in the correct range.");
        profilePosition.curveIndex = 0;
    }
    // The profile rotates along a non-planar path, so it can only be drawn at the start.
    if (curves.getPlane(plane)) profilePosition = {};
    std::vector<Element*> drawn;
    SweepProfile profile;
    if (Err err = drawProfile(document, record.profile, path, profilePosition, drawn, profile)) return err;
    SweepElem& sweep = document.add(std::make_unique<SweepElem>(path, profile));
    sweep.setMaxSegmentAngle(record.maxSegmentAngle);
    assignToForm(document, path, drawn, sweep.getId());
    if (Err err = addGenSweepToFamily(sweep, family, options)) return err;
    transaction.commit();
    made = &sweep;
    return 0;
}

Err createGenSweepFromSweptBlendData(ADocument& document, ElementId family, const IFCImportSweptBlendData& record,
                                     const GenSweepOptions& options, GenSweep*& made) {
    for (const IFCProfileCreateData& profile : record.profiles)
        if (!validateForAPI(document, profile, ProfileUse::SweptBlend)) return kBadInput;
    Transaction transaction(document, "Make a swept blend");
    SweepPath path;
    CurveLoop curves;
    XYZ up;
    if (Err err = drawPath(document, record.path, path)) return err;
    if (path.getCurves(document, curves, up) || curves.numCurves() != 1) return kBadInput;
    std::vector<Element*> drawn;
    SweepProfile profiles[2];
    for (int end = 0; end < 2; ++end)
        if (Err err = drawProfile(document, record.profiles[end], path, {0, double(end)}, drawn, profiles[end]))
            return err;
    SweptBlendElem& blend = document.add(std::make_unique<SweptBlendElem>(path, profiles[0], profiles[1]));
    blend.setVtxConnections(record.connections);
    assignToForm(document, path, drawn, blend.getId());
    if (Err err = addGenSweepToFamily(blend, family, options)) return err;
    transaction.commit();
    made = &blend;
    return 0;
}
