/*
 * Keeps curves on a plane and joins them into the loops from which elements are made. A sketch
 * knows its curves by reserved ids: addLoop queues the geometry, getCurveIds turns the queue into
 * elements, and getCurves reads both without making any. For loops, copies of the curves go
 * through chainCurves and then removeBacktracking, and checkSketch judges the result. The number
 * stored in a curve is its index in curveIds_, which links queued curves to their ids.
 */
#include "host/elements/sketch/Sketch.h"

#include <algorithm>
#include <deque>

#include "host/document/display/GGroup.h"
#include "host/document/model/BuiltInCategories.h"
#include "host/document/model/Transaction.h"
#include "host/elements/sketch/DBView.h"
#include "host/elements/sketch/DatumPlane.h"
#include "host/geometry/polygons/Polygon2d.h"

SketchPlane::~SketchPlane() = default;
CurveUserData::~CurveUserData() = default;
CurveElem::~CurveElem() = default;
Sketch::~Sketch() = default;

// --- SketchPlane -----------------------------------------------------------------------------------------

Plane SketchPlane::getPlane() const {
    // The owner is asked on each call, so the plane of a datum or plan view is never out of date.
    // The stored plane_ counts only if the owner is neither of these.
    const Element* owner = getDocument() ? getDocument()->getElement(planeOwner_) : nullptr;
    if (const auto* datum = dynamic_cast<const DatumPlane*>(owner)) return datum->getPlane();
    if (const auto* view = dynamic_cast<const DBViewPlan*>(owner))
        return Plane({0, 0, 1}, {0, 0, view->getLevelElevation()});
    followLevel();
    return plane_;
}

void SketchPlane::setSketchId(ElementId sketch) {
    change();
    sketchId_ = sketch;
}

void SketchPlane::moveBy(const Trf& by) {
    // Catches up with the level first. Otherwise, a pending rise would be added after the
    // transform, which gives another place if the transform is a rotation, for example.
    followLevel();
    change();
    plane_ = plane_.transformedPlane(by);
}

void SketchPlane::listParents(std::vector<ElementId>& parents) const {
    Element::listParents(parents);
    parents.insert(parents.end(), {planeOwner_, sketchId_});
}

SketchPlane& createNewSketchPlane(ADocument& document, const Plane& plane) {
    return document.add(std::make_unique<SketchPlane>(plane));
}

// --- CurveElem -------------------------------------------------------------------------------------------

CurveElem::CurveElem(std::unique_ptr<GCurve> curve, ElementId sketchPlane, ElementId sketch)
    : curve_(std::move(curve)), sketchPlane_(sketchPlane), sketch_(sketch) {
    setCategoryId(OST_Lines);
}

// The user data has a single owner, so a copy needs its own through the virtual copy(). That rules
// out default copying: a new field must be added here and in operator=.
CurveElem::CurveElem(const CurveElem& other)
    : ElementKind(other), curve_(other.curve_), sketchPlane_(other.sketchPlane_), sketch_(other.sketch_),
      gStyle_(other.gStyle_), endMoves_(other.endMoves_),
      userData_(other.userData_ ? other.userData_->copy() : nullptr) {}

CurveElem& CurveElem::operator=(const CurveElem& other) {
    LevelBoundElem::operator=(other);
    curve_ = other.curve_;
    sketchPlane_ = other.sketchPlane_;
    sketch_ = other.sketch_;
    gStyle_ = other.gStyle_;
    endMoves_ = other.endMoves_;
    userData_ = other.userData_ ? other.userData_->copy() : nullptr;
    return *this;
}

// The element made from the sketch depends on this curve, so it is marked for a check too. A curve
// without a sketch has no such element.
void CurveElem::changeDrawing() {
    change();
    const auto* const sketch = getDocument() ? getDocument()->getElementAs<Sketch>(sketch_) : nullptr;
    if (sketch) markForCheck(sketch->getUser());
}

void CurveElem::setCurve(std::unique_ptr<GCurve> curve) {
    // The new curve is meant for the level's present height. Without this call, a level that had
    // moved from 0 to 3 unnoticed would later raise the new curve by 3 as well.
    followLevel();
    changeDrawing();
    curve_ = std::move(curve);
    // The end moves were decided for the old curve. Code that wants to keep them must call
    // setEndMoves after setCurve.
    endMoves_ = {};
}

void CurveElem::setEndMoves(const EndMovesBySize& endMoves) {
    change();
    endMoves_ = endMoves;
}

// A shift and a pending rise add up to the same place in either order, so this needs no
// followLevel. Unlike setCurve, it keeps the end moves.
void CurveElem::move(const XYZ& by) {
    changeDrawing();
    if (curve_) curve_->move(by);
}

void CurveElem::raiseBy(double height) const {
    if (curve_) curve_->move({0, 0, height});
}

void CurveElem::setGStyleId(ElementId id) {
    change();
    gStyle_ = id;
}

void CurveElem::setUserData(std::unique_ptr<CurveUserData> data) {
    change();
    userData_ = std::move(data);
}

Err CurveElem::makeGRep(GRep& rep) const {
    if (!curve_ || sketch_.isValid()) return 0;
    auto curve = getCurve()->copy();
    // The style is set on the copy, so drawing leaves the stored curve as it is.
    curve->setGStyleId(gStyle_);
    rep.setGStyleId(gStyle_);
    rep.attachSubNode(std::move(curve));
    return 0;
}

// Only curves of a family that belong to no sketch, such as lines in its plan, have sizes. The family's parameters can
// drive these.
std::span<const KindParameter> CurveElem::getKindParameters() const {
    static const KindParameter parameters[] = {sizeParameter<CurveElem, DrawnSize::Width>(),
                                               sizeParameter<CurveElem, DrawnSize::Height>()};
    // For all other curves, first(0) gives an empty list.
    return std::span(parameters).first(getOwnerFamilyId().isValid() && !sketch_.isValid() ? std::size(parameters) : 0);
}

DrawnSize CurveElem::measure(DrawnSize::Kind kind) const {
    const auto* plane = getDocument()->getElementAs<SketchPlane>(sketchPlane_);
    // DrawnSize can also set a size and therefore wants curves it may write to, even if the caller
    // only reads.
    return {{const_cast<CurveElem*>(this)}, plane ? plane->getPlane() : Plane(), kind};
}

void CurveElem::listParents(std::vector<ElementId>& parents) const {
    Element::listParents(parents);
    parents.insert(parents.end(), {sketchPlane_, sketch_});
}

// --- Sketch ----------------------------------------------------------------------------------------------

Plane Sketch::getPlane() const {
    const auto* plane = getDocument()->getElementAs<SketchPlane>(sketchPlane_);
    return plane ? plane->getPlane() : Plane();
}

// The plane and the curves follow a level of their own, so each must be told. Queued curves become
// elements here, because only an element can have a level.
void Sketch::setAssocLevelId(ElementId id) {
    Element::setAssocLevelId(id);
    getDocument()->getElement(sketchPlane_)->setAssocLevelId(id);
    for (const ElementId curve : getCurveIds()) getDocument()->getElement(curve)->setAssocLevelId(id);
}

void Sketch::setUserId(ElementId user) {
    change();
    user_ = user;
}

void Sketch::moveToFamily(ElementId family) {
    // This creates the elements of the curves while the sketch is still in its old family. Otherwise, an undo would
    // leave them in the new one.
    const std::vector<ElementId>& curves = getCurveIds();
    setOwnerFamilyId(family);
    if (Element* plane = getDocument()->getElement(sketchPlane_)) plane->setOwnerFamilyId(family);
    for (ElementId id : curves)
        if (Element* curve = getDocument()->getElement(id)) curve->setOwnerFamilyId(family);
}

void Sketch::listParents(std::vector<ElementId>& parents) const {
    Element::listParents(parents);
    parents.insert(parents.end(), {sketchPlane_, user_});
}

const std::vector<ElementId>& Sketch::getCurveIds() const {
    // The queue is emptied before any element is made, so a nested call finds nothing left to do.
    // Ids that are no longer reserved are skipped, so no curve becomes an element twice.
    for (const std::shared_ptr<const CurveLoop>& loop : std::exchange(pendingLoops_, {}))
        for (const GCurve& curve : *loop)
            if (const ElementId id = curveIds_[curve.getId()]; getDocument()->isReserved(id)) {
                auto element = std::make_unique<CurveElem>(curve.copy(), sketchPlane_, getId());
                element->setOwnerFamilyId(getOwnerFamilyId());
                element->setPhases(getCreatedPhaseId(), getDemolishedPhaseId());
                // The element takes the id that addLoop reserved for it, so curveIds_ needs no
                // update.
                getDocument()->addReserved(id, std::move(element));
            }
    return curveIds_;
}

// Results are placed by curve number, so the order is that of curveIds_, whether a curve is queued
// or an element. The pointers lead into the queue or the elements: don't keep them across
// getCurveIds, which drops the queue, or across a change of the curves.
std::vector<const GCurve*> Sketch::getCurves() const {
    std::vector<const GCurve*> curves(curveIds_.size());
    for (const std::shared_ptr<const CurveLoop>& loop : pendingLoops_)
        for (const GCurve& curve : *loop)
            if (getDocument()->isReserved(curveIds_[curve.getId()])) curves[curve.getId()] = &curve;
    // An element takes precedence over a queued curve with the same number, since it may have been
    // redrawn.
    for (std::size_t i = 0; i < curves.size(); ++i)
        if (const auto* element = getDocument()->getElementAs<CurveElem>(curveIds_[i])) curves[i] = element->getCurve();
    // Curves that no longer exist leave gaps. If curve 1 of 0 to 3 is gone, curve 2 is at index 1
    // of the result, so an index here is not a curve number.
    std::erase(curves, nullptr);
    return curves;
}

// Compares the number in the curve itself, not the index, because setCurve may have brought a
// curve with another number.
ElementId Sketch::getCurveElementIdFromTag(int tag) const {
    for (ElementId id : getCurveIds()) {
        const auto* element = getDocument()->getElementAs<CurveElem>(id);
        if (element && element->getCurve() && element->getCurve()->getId() == tag) return id;
    }
    return {};
}

namespace {

bool areCoincident(const XYZ& a, const XYZ& b) { return vecDist(a, b) <= kVertexTolerance; }

// Removes the curve that continues from a point, and returns it, reversed if necessary. Returns null if there is none.
// The curve is nearly always the first in the list, which a deque removes at no cost.
std::unique_ptr<GCurve> takeNext(std::deque<std::unique_ptr<GCurve>>& curves, const XYZ& from) {
    for (auto curve = curves.begin(); curve != curves.end(); ++curve) {
        // The start is tested first, so a curve with both ends at the point is not reversed.
        const bool isForwards = areCoincident((*curve)->getEnd(0), from);
        if (!isForwards && !areCoincident((*curve)->getEnd(1), from)) continue;
        std::unique_ptr<GCurve> taken = std::move(*curve);
        curves.erase(curve);
        if (!isForwards) taken->flip();
        return taken;
    }
    return nullptr;
}

// Takes the first curve and those that continue from its end, until the chain closes.
CurveLoop takeChain(std::deque<std::unique_ptr<GCurve>>& curves) {
    // The list must not be empty. The chain grows only at its end, so curves that lead to its
    // start stay in the list.
    CurveLoop chain;
    chain.append(std::move(curves.front()));
    curves.pop_front();
    // A single curve whose ends coincide is closed already and takes no others.
    while (!areCoincident(chain.last()->getEnd(1), chain.first()->getEnd(0))) {
        std::unique_ptr<GCurve> next = takeNext(curves, chain.last()->getEnd(1));
        if (!next) break;
        chain.append(std::move(next));
    }
    // chainCurves sorts the chains by isOpen, so the status is brought up to date after the last
    // curve.
    chain.updateCurveLoopOpenStatus();
    return chain;
}

}    // namespace

// True if the next line runs back along this one. After the direction (1, 0, 0), a line by (-2, 0,
// 0) has the dot product -2 and no cross product, so it doubles back. One by (2, 0, 0) has 2 and
// just goes on.
static bool doublesBack(const GCurve& line, const GCurve& next) {
    if (line.curveType() != CurveType::Line || next.curveType() != CurveType::Line) return false;
    const XYZ along = line.evaluate(0, true).tangent, nextDirection = next.getEnd(1) - next.getEnd(0);
    return vecDot(along, nextDirection) < 0 && vecLength(vecCross(along, nextDirection)) <= kVertexTolerance;
}

static void removeBacktracking(CurveLoop& loop) {
    bool hasBacktracking = false;
    // The remainder pairs the last curve with the first. A loop without backtracking is left
    // untouched, with its curves in their old order.
    for (int i = 0; i < loop.numCurves(); ++i)
        hasBacktracking |= doublesBack(loop[i], loop[(i + 1) % loop.numCurves()]);
    if (!hasBacktracking) return;
    CurveLoop cleaned;
    const auto add = [&cleaned](std::unique_ptr<GCurve> next) {
        // Replaces both lines by one from the start of the former to the end of the latter: 0 to 5
        // and 5 to 3 become 0 to 3. The new line may double back over the one before it, hence the
        // repetition.
        while (!cleaned.isEmpty() && doublesBack(*cleaned.last(), *next)) {
            // This reads the last curve, so it must come before its removal.
            next = std::make_unique<GLine>(cleaned.last()->getEnd(0), next->getEnd(1), cleaned.last()->getId());
            (void)cleaned.removeCurveFromLoop(cleaned.numCurves() - 1);
            // The way back was as long as the way there, so both lines vanish.
            if (next->isTooShort()) return;
        }
        cleaned.append(std::move(next));
    };
    for (const GCurve& curve : loop) add(curve.copy());
    // Each pass moves the first curve to the end, where add can merge it with the last one. If a
    // merge turns five curves into four, another pass follows; if that leaves four, the loop ends.
    // The result may start at another curve than before.
    for (int lastCount = 0; cleaned.numCurves() > 2 && cleaned.numCurves() != lastCount;) {
        lastCount = cleaned.numCurves();
        add(cleaned.removeCurveFromLoop(0));    // compares the first curve with the last one
    }
    if (cleaned.numCurves() > 2) loop = std::move(cleaned);    // fewer curves might enclose nothing
}

Err Sketch::getCurveLoops(std::vector<CurveLoop>& closed, std::vector<CurveLoop>* open) const {
    std::vector<std::unique_ptr<GCurve>> curves;
    // Chaining may reverse curves and cleaning replaces them, so both work on copies.
    for (const GCurve* curve : getCurves()) curves.push_back(curve->copy());
    const std::size_t oldCount = closed.size();
    chainCurves(std::move(curves), closed, open);
    // The caller's list may already contain loops, and only those added here are cleaned.
    std::for_each(closed.begin() + static_cast<std::ptrdiff_t>(oldCount), closed.end(), removeBacktracking);
    return 0;
}

// Take b from 1 to 2, a from 0 to 1 and c from 2 to 3, in this order. The first pass finds b-c
// and, separately, a. Reversed, these are c, b and a, which the second pass joins from 3 to 0, and
// the last flip makes it 0 to 3.
void chainCurves(std::vector<std::unique_ptr<GCurve>> curves, std::vector<CurveLoop>& closed,
                 std::vector<CurveLoop>* open) {
    std::deque<std::unique_ptr<GCurve>> remaining(std::move_iterator(curves.begin()), std::move_iterator(curves.end()));
    std::deque<std::unique_ptr<GCurve>> reversed;
    while (!remaining.empty()) {
        CurveLoop chain = takeChain(remaining);
        if (!chain.isOpen()) {
            closed.push_back(std::move(chain));
            continue;
        }
        chain.flip();
        for (const GCurve& curve : chain) reversed.push_back(curve.copy());
    }
    // The first curve of an open chain may lie in its middle, so these chains are taken again from their ends.
    while (!reversed.empty()) {
        CurveLoop chain = takeChain(reversed);
        chain.flip();
        if (!chain.isOpen()) closed.push_back(std::move(chain));
        else if (open) open->push_back(std::move(chain));
    }
}

Err checkSketch(const Sketch* sketch, const SketchRules& rules) {
    std::vector<CurveLoop> closed, open;
    // Lines that close no loop count as empty, not as open, even where the rules allow open lines.
    if (!sketch || sketch->getCurveLoops(closed, &open) || closed.empty()) return kSketchEmpty;
    if (!open.empty() && !rules.mayHaveOpenLines) return kSketchOpen;
    const Plane plane = sketch->getPlane();
    std::vector<Polygon2d> outlines;
    for (const CurveLoop& loop : closed) {
        // A loop that crosses itself is refused under any rules. Only contact between different
        // loops can be allowed, which is tested last.
        if (curveLoopIntersectsSelf(loop)) return kSketchCrosses;
        for (Polygon2d& outline = outlines.emplace_back(); const XYZ& p : loop.tessellate())
            outline.push_back(plane.toUV(p));
    }
    return !rules.mayLoopsMeet && anyBoundariesMeet(outlines) ? kSketchCrosses : 0;
}

DrawnSize Sketch::measure(DrawnSize::Kind kind, ElementId excludedId) const {
    std::vector<CurveElem*> curves;
    // DrawnSize holds pointers to curve elements, so queued curves become elements here.
    for (const ElementId id : getCurveIds())
        if (auto* element = getDocument()->getElementAs<CurveElem>(id);
            id != excludedId && element && element->getCurve())
            curves.push_back(element);
    return {std::move(curves), getPlane(), kind};
}

// Tests points along the curve and not just its ends, so an arc that bulges out of the plane is
// refused although both ends lie in it.
static bool liesIn(const Plane& plane, const GCurve& curve) {
    return std::ranges::all_of(curve.evaluateTessPnts(), [&](const XYZ& p) {
        return vecIsFinite(p) && distPointToPlane(p, plane) <= kVertexTolerance;
    });
}

CurveElem* Sketch::addCurve(const GCurve& curve) {
    if (!liesIn(getPlane(), curve) || curve.isTooShort()) return nullptr;
    CurveLoop loop(true);
    loop.append(curve);
    addLoop(std::move(loop));
    // addLoop appends, so the last id is that of the new curve. Asking for the ids also makes its
    // element, even in a family where addLoop leaves it queued.
    return getDocument()->getElementAs<CurveElem>(getCurveIds().back());
}

void Sketch::addLoop(CurveLoop loop) {
    change();
    // One call reserves consecutive ids for the whole loop, which are then counted up.
    int id = getDocument()->reserveIds<CurveElem>(loop.numCurves()).asInt();
    for (GCurve& curve : loop) {
        // With four curves present, the next three get the numbers 4, 5 and 6. This must happen
        // before the loop is queued, where it is constant.
        curve.setId(static_cast<int>(curveIds_.size()));
        curveIds_.emplace_back(id++);
    }
    pendingLoops_.push_back(std::make_shared<const CurveLoop>(std::move(loop)));
    const ElementId family = getOwnerFamilyId();
    // Outside families, and in the family that the document itself belongs to, the elements are
    // made at once.
    if (!family.isValid() || family == getDocument()->getOwnerFamilyId()) (void)getCurveIds();
}

void Sketch::moveBy(const Trf& by) {
    auto* const plane = getDocument()->getElementAs<SketchPlane>(sketchPlane_);
    // Only a plane that names this sketch as its own moves along.
    if (plane && plane->getSketchId() == getId()) plane->moveBy(by);
    for (const ElementId id : getCurveIds())
        if (auto* const element = getDocument()->getElementAs<CurveElem>(id); element && element->getCurve())
            element->setCurve(element->getCurve()->transformed(by));
}

Err addCurveLoopToSketch(const CurveLoop& loop, Sketch& sketch) {
    const Plane plane = sketch.getPlane();
    // Both tests cover the whole loop before anything is added, because addLoop tests nothing
    // itself.
    if (std::ranges::any_of(loop, &GCurve::isTooShort)) return kSketchShortCurve;
    if (!std::ranges::all_of(loop, [&](const GCurve& curve) { return liesIn(plane, curve); }))
        return kSketchCurveRefused;
    sketch.addLoop(loop);
    return 0;
}

CurveElem* addGCurveToSketchAsCurveElem(const GCurve& curve, Sketch& sketch) { return sketch.addCurve(curve); }

// The sketch and its plane refer to each other. The plane comes first, since the sketch is made
// with its id, and learns the id of the sketch afterwards.
static Sketch& addSketch(ADocument& document, std::unique_ptr<SketchPlane> plane) {
    SketchPlane& sketchPlane = document.add(std::move(plane));
    Sketch& sketch = document.add(std::make_unique<Sketch>(sketchPlane.getId()));
    sketchPlane.setSketchId(sketch.getId());
    for (Element* element : {static_cast<Element*>(&sketchPlane), static_cast<Element*>(&sketch)})
        element->setOwnerFamilyId(document.getOwnerFamilyId());
    return sketch;
}

Sketch* createSketchForCurveLoops(ADocument& document, std::span<const CurveLoop> loops, const Plane* plane) {
    Plane planeOfLoop;
    // Without a given plane, the first loop must supply one; a nonzero result means that it has
    // none.
    if (!plane && (loops.empty() || loops[0].getPlane(planeOfLoop))) return nullptr;
    Transaction transaction(document, "Make a sketch");
    Sketch& sketch = addSketch(document, std::make_unique<SketchPlane>(plane ? *plane : planeOfLoop));
    for (const CurveLoop& loop : loops)
        if (addCurveLoopToSketch(loop, sketch)) return nullptr;
    transaction.commit();
    return &sketch;
}

Sketch* createSketchOnPlane(ADocument& document, ElementId planeId) {
    if (document.getElementAs<DatumPlane>(planeId)) return &addSketch(document, std::make_unique<SketchPlane>(planeId));
    const auto* plane = document.getElementAs<SketchPlane>(planeId);
    if (!plane) return nullptr;
    // If the given plane belongs to a level, reference plane or view, the new one refers to the
    // same owner and keeps following it. Otherwise, it gets a copy of the present position and is
    // independent from then on.
    const ElementId owner = plane->getPlaneOwnerId();
    return &addSketch(document, owner.isValid() ? std::make_unique<SketchPlane>(owner)
                                                : std::make_unique<SketchPlane>(plane->getPlane()));
}
