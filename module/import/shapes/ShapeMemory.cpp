/*
 * Keeps what readers make of a representation, so that further uses can be copied and moved
 * instead of read. A use is matched by the representation's number and by its circumstances, where
 * the frame may differ by a turn about z and a shift. Results are first built apart from the
 * caller's target and then handed over by add(), whether they come from a reader or from a copy.
 * Profiles and curves are kept without a placement, and the check of a profile's loops is
 * remembered by its number.
 */
#include "module/import/shapes/ShapeMemory.h"

#include <algorithm>

#include "host/document/display/SharedGRep.h"
#include "host/geometry/curves/GCurve.h"
#include "host/geometry/polygons/Polygon2d.h"
#include "module/import/session/ImportSession.h"
#include "module/import/shapes/curves/Points.h"

namespace {

IFCImportManyExtrusionData* asSolids(const ShapeTarget& target) {
    return dynamic_cast<IFCImportManyExtrusionData*>(target.record);
}

// Other records want to know something else, and tools of cuts are read only where they cut.
bool canBeCopied(const ShapeTarget& target) { return target.within.isEmpty() && (!target.record || asSolids(target)); }

// Nobody changes it, and nothing is cut out of it.
bool canBeShared(const ShapeTarget& target) {
    // The rules are in the record of extrusions, so graphics without such a record are never
    // shared, though they can still be copied.
    return target.group && asSolids(target) && !asSolids(target)->getRules().isEdited && !target.noMeshForLargeShells;
}

// A copy is no more than another place then. Its coordinates count from the frame that it was read in, so
// that they are small.
void turnIntoInstance(GGroup& graphics, const Trf& frame) {
    if (graphics.numSubNodes() == 0) return;
    auto shape = std::make_unique<GRep>();
    shape->attachSubNodes(graphics.detachSubNodesInOrder());
    transformNodes(*shape, Trf::translation(-frame.origin));
    graphics.attachSubNode(
        std::make_unique<GInstance>(SharedGRep(std::move(shape)).share(), Trf::translation(frame.origin)));
}

// Texts and areas with patterns lie in frames of their own.
bool canBeMoved(const GGroup& graphics) {
    // Only the direct nodes are examined. One node of another kind is enough to keep the whole
    // shape from being kept, while empty graphics count as movable.
    for (int i = 0; i < graphics.numSubNodes(); ++i) {
        constexpr GNodeType kMovable[] = {GNodeType::BRep, GNodeType::PolyMesh, GNodeType::Instance};
        const GNode* const node = graphics.getSubNode(i);
        if (!std::ranges::count(kMovable, node->getGNodeType()) && !dynamic_cast<const GCurve*>(node)) return false;
    }
    return true;
}

// Without the dust of long calculations: what stood upright or along an axis still does.
XYZ getExactDirection(const XYZ& level) {
    constexpr double kDust = 1e-12;
    // Only the sign of the larger component matters here: (1, 3e-13) becomes (1, 0, 0), and
    // (2e-13, -1) becomes (0, -1, 0) by the next test.
    if (std::abs(level.y) <= kDust) return {level.x > 0 ? 1. : -1., 0, 0};
    if (std::abs(level.x) <= kDust) return {0, level.y > 0 ? 1. : -1., 0};
    const double length = std::hypot(level.x, level.y);
    return {level.x / length, level.y / length, 0};
}

}    // namespace

ShapeMemory::Circumstances::Circumstances(ImportSession& session, const ShapeTarget& target)
    : frame(getLocalFrame(session.getImportInfoIFC())), axisScales(target.axisScales),
      viewScale(session.getImportInfoIFC().getViewScale()), isDrawn(target.group), isRecorded(target.record),
      noMeshForLargeShells(target.noMeshForLargeShells),
      rules(target.record ? asSolids(target)->getRules() : ExtrusionRules()) {}

std::optional<Trf> ShapeMemory::Circumstances::findMove(const Circumstances& then) const {
    Circumstances still = then;
    still.frame = frame;
    if (still != *this) return {};
    // Equal frames need no inversion, whose rounding could hide from read() that nothing moves.
    if (then.frame == frame) return Trf();

    Trf move = then.frame;
    if (move.invert()) return {};
    move = Trf::concatTrf(frame, move);
    const bool isTurned = vecAlmostEqual(move.z, {0, 0, 1}) && vecAlmostEqual(vecCross(move.z, move.x), move.y) &&
                          almostEqual(vecLength(move.x), 1);
    if (!isTurned) return {};
    // Both horizontal axes are rebuilt from the direction of x, which makes them exactly
    // perpendicular. For a quarter turn, x = (0, 1, 0) gives y = (-1, 0, 0).
    move.x = getExactDirection(move.x);
    move.y = {-move.x.y, move.x.x, 0};
    move.z = {0, 0, 1};
    // When some axes are barred, what ran along another may lie along one of them now.
    if (move.x != XYZ(1, 0, 0) && rules.directionsToTry != ExtrusionRules().directionsToTry) return {};
    // The axes have changed slightly, so the old shift no longer fits them. This one takes the
    // origin of then to the origin of now.
    move.origin = frame.origin - move.vector(then.frame.origin);
    return move;
}

ShapeMemory::Made ShapeMemory::make(const IFCAnyHandle& representation, ImportSession& session,
                                    const ShapeTarget& target, Reader reader) {
    Made made;
    ShapeTarget own = target;
    if (target.group) own.group = &made.shape.graphics;
    if (const IFCImportManyExtrusionData* const solids = asSolids(target)) {
        made.shape.solids = IFCImportManyExtrusionData(solids->getRules());
        own.record = &made.shape.solids;
    }
    const int before = session.getReadingGuard().getReadings();
    made.result = reader(representation, session, own);
    // The session's counter runs on, so the difference is what this shape cost, and what the guard
    // is told when it is copied.
    made.readings = session.getReadingGuard().getReadings() - before;
    if (own.record) made.reason = own.record->reason;
    return made;
}

Err ShapeMemory::makeAndKeep(Known& known, const Circumstances& now, const IFCAnyHandle& representation,
                             ImportSession& session, const ShapeTarget& target, Reader reader) {
    const int refusals = session.getReadingGuard().getRefusals();
    Made made = make(representation, session, target, reader);
    const bool isWhole = made.result != kImportCancelled && session.getReadingGuard().getRefusals() == refusals;
    // This must be asked before turnIntoInstance(), which leaves a single instance that would pass
    // as movable whatever it holds. A shape that fails here still reaches the target through
    // add(), but is read again next time.
    if (isWhole && canBeMoved(made.shape.graphics)) {
        if (canBeShared(target)) {
            turnIntoInstance(made.shape.graphics, now.frame);
            made.readings = 0;    // a copy costs what has to be drawn
            forEachNode(made.shape.graphics, [&](const GNode&, const Trf&) { ++made.readings; });
        }
        // Stored together, because a later move starts from the frame in which the kept shape was
        // read.
        known = {now, made};
    }
    return add(std::move(made), target);
}

Err ShapeMemory::add(Made made, const ShapeTarget& target) {
    if (target.group) target.group->attachSubNodes(made.shape.graphics.detachSubNodesInOrder());
    if (IFCImportManyExtrusionData* const solids = asSolids(target)) {
        solids->append(std::move(made.shape.solids));
        solids->reason = made.reason;
    }
    return made.result;
}

Err ShapeMemory::read(const IFCAnyHandle& representation, ImportSession& session, const ShapeTarget& target,
                      Reader reader) {
    constexpr std::size_t kMostVariants = 8;    // of trees that all lean another way, each is read
    if (!canBeCopied(target)) return reader(representation, session, target);

    ReadingGuard& guard = session.getReadingGuard();
    const Circumstances now(session, target);
    // This reference, and those to the list's elements, stay valid while a reader runs, even if it
    // calls back for other shapes and adds entries.
    std::list<Known>& variants = shapes_[representation.stepId()];
    for (Known& known : variants) {
        const std::optional<Trf> move = now.findMove(known.circumstances);
        if (!move) continue;
        if (known.made) {
            // If the guard doesn't allow the copy, the search ends and the shape goes to the
            // reader after all. A permitted copy must be a separate object, because add() empties
            // what it gets.
            if (!guard.allowCopy(known.made->readings)) break;
            Made copy = *known.made;
            if (!move->isIdentity(0)) copy.shape.transform(*move);
            return add(std::move(copy), target);
        }
        // The circumstances match but nothing is kept, so this is a repeated use, or an earlier
        // attempt to keep the shape failed.
        return makeAndKeep(known, now, representation, session, target, reader);
    }
    if (variants.size() < kMostVariants) {
        variants.push_back({now});
        if (canBeShared(target)) return makeAndKeep(variants.back(), now, representation, session, target, reader);
    }
    return reader(representation, session, target);
}

// --- profiles --------------------------------------------------------------------------------------------------------

namespace {

struct OwnFrame {
    ItfImportInfo& info;
    explicit OwnFrame(ItfImportInfo& info) : info(info) { info.pushOwnFrame(); }
    ~OwnFrame() { info.popTrf(); }
};

}    // namespace

// Elsewhere loops may come to touch, or shrink to nothing.
static bool keepsSizes(const Trf& frame) {
    double scale = 0;
    return frame.isConformal(nullptr, &scale) && almostEqual(scale, 1);
}

Err ShapeMemory::readOutline(const IFCAnyHandle& outline, ImportSession& session, std::vector<CurveLoops>& areas,
                             OutlineReader reader) {
    ImportInfoIFC& info = session.getImportInfoIFC();
    // Must be fetched before OwnFrame changes the current frame, because the loops are placed with
    // it afterwards.
    const Trf frame = getLocalFrame(info);
    if (!keepsSizes(frame)) return reader(outline, session, areas);
    // comesAgain() may have made this entry already, without areas. Emptiness, not presence,
    // decides whether the reader is called.
    std::vector<CurveLoops>& known = outlines_[outline.stepId()];
    if (known.empty()) {
        const OwnFrame own(info);
        std::vector<CurveLoops> read;
        if (Err err = reader(outline, session, read)) return err;
        known = std::move(read);
    }
    for (const CurveLoops& area : known) {
        CurveLoops& placed = areas.emplace_back();
        for (const CurveLoop& loop : area) {
            placed.emplace_back(loop.isOpen());
            for (const GCurve& curve : loop) placed.back().append(curve.transformed(frame));
        }
    }
    return 0;
}

bool ShapeMemory::isSound(const IFCAnyHandle& profile, const std::vector<CurveLoops>& areas, ImportSession& session) {
    if (!keepsSizes(getLocalFrame(session.getImportInfoIFC()))) return false;
    // The first call leaves an entry without a value, and the second fills it. Calls in frames
    // that change sizes return earlier and don't count as a use.
    const auto [known, isFirst] = soundProfiles_.try_emplace(profile.stepId());
    if (isFirst) return false;
    if (!known->second) {
        const XYZ normal = getLocalNormal(session.getImportInfoIFC());
        const auto isSimple = [](const CurveLoop& loop) {
            return !loop.isOpen() && loop.isValid() && !curveLoopIntersectsSelf(loop);
        };
        // The loops are compared with each other only after each has passed alone. Later calls
        // don't look at their areas, since a placement that keeps sizes doesn't change whether
        // loops touch.
        known->second = std::ranges::all_of(areas, [&](const CurveLoops& area) {
            return std::ranges::all_of(area, isSimple) && !std::ranges::count(findHolesThatTouch(area, normal), true);
        });
    }
    return *known->second;
}
