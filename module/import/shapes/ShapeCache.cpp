/*
 * Saves repeated reading of shapes and outlines by keeping a complete result and placing copies of
 * it. For a shape, read() looks up the representation's number, then a variant whose context
 * matches, and moves a copy to the current frame, has the reader fill a shape to keep, or passes
 * the call straight on. The session's reading guard has to permit a copy, and also shows whether a
 * reading was complete. Outlines are kept in their own coordinates instead, so one entry serves
 * all frames that keep sizes. Entries are added and filled, but never removed.
 */
#include "module/import/shapes/ShapeCache.h"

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

// Returns true for graphics and records of extrusions. Cutting tools can't be copied, because only their part near the
// cut is read.
bool canBeCopied(const ShapeTarget& target) {
    return target.regionOfInterest.isEmpty() && (!target.record || asSolids(target));
}

// Returns true for shapes that are only shown, and never edited, cut or measured.
bool canBeShared(const ShapeTarget& target) {
    return target.group && asSolids(target) && !asSolids(target)->getRules().isEditable && !target.noMeshForLargeShells;
}

// Replaces the graphics by an instance, so that a copy is only another placement. Coordinates are relative to the
// frame's origin, which keeps them small.
void turnIntoInstance(GGroup& graphics, const Trf& frame) {
    // Without nodes no instance is added, so an empty shape stays empty. Otherwise the two
    // translations cancel out: with the frame's origin at (5000, 0, 0), a point at (5003, 2, 0) is
    // stored as (3, 2, 0), and the instance puts it back.
    if (graphics.numSubNodes() == 0) return;
    auto shape = std::make_unique<GRep>();
    shape->attachSubNodes(graphics.detachSubNodesInOrder());
    transformNodes(*shape, Trf::translation(-frame.origin));
    graphics.attachSubNode(
        std::make_unique<GInstance>(SharedGRep(std::move(shape)).share(), Trf::translation(frame.origin)));
}

// Returns the unit vector. Removes rounding errors if it follows the x or y axis, so that shapes parallel to an axis
// remain so.
XYZ getExactDirection(const XYZ& horizontal) {
    constexpr double kRoundingError = 1e-12;
    if (std::abs(horizontal.y) <= kRoundingError) return {horizontal.x > 0 ? 1. : -1., 0, 0};
    if (std::abs(horizontal.x) <= kRoundingError) return {0, horizontal.y > 0 ? 1. : -1., 0};
    const double length = std::hypot(horizontal.x, horizontal.y);
    return {horizontal.x / length, horizontal.y / length, 0};
}

}    // namespace

// The target must have passed canBeCopied() first, because the rules are fetched through
// asSolids(), which gives null for a record of another kind. Without a record the default rules
// stand in, so that contexts can still be compared.
ShapeCache::ReadingContext::ReadingContext(ImportSession& session, const ShapeTarget& target)
    : frame(getLocalFrame(session.getImportInfoIFC())), axisScales(target.axisScales),
      viewScale(session.getImportInfoIFC().getViewScale()), isDrawn(target.group), isRecorded(target.record),
      noMeshForLargeShells(target.noMeshForLargeShells),
      rules(target.record ? asSolids(target)->getRules() : ExtrusionRules()) {}

std::optional<Trf> ShapeCache::ReadingContext::findMove(const ReadingContext& earlier) const {
    // Giving the copy the current frame leaves the frame out of the comparison. Everything else,
    // such as scales and rules, must match exactly.
    ReadingContext moved = earlier;
    moved.frame = frame;
    if (moved != *this) return {};
    if (earlier.frame == frame) return Trf();

    Trf move = earlier.frame;
    if (move.invert()) return {};
    // Maps the earlier placement to the current one. A tilt or mirroring that both frames share
    // cancels out, so only the difference between them must be a rotation about z. The cross
    // product rules out mirroring, and the length rules out scaling.
    move = Trf::concatTrf(frame, move);
    const bool isRotationAboutZ = vecAlmostEqual(move.z, {0, 0, 1}) &&
                                  vecAlmostEqual(vecCross(move.z, move.x), move.y) && almostEqual(vecLength(move.x), 1);
    if (!isRotationAboutZ) return {};
    move.x = getExactDirection(move.x);
    move.y = {-move.x.y, move.x.x, 0};
    move.z = {0, 0, 1};
    // If the rules exclude some axes, a prism along an allowed axis may have turned to an excluded one.
    if (move.x != XYZ(1, 0, 0) && rules.directionsToTry != ExtrusionRules().directionsToTry) return {};
    // The origin is computed again to suit the corrected axes, so that the earlier origin still
    // lands on the current one. With origins at (10, 0, 0) then and (0, 5, 0) now, and a quarter
    // turn to the left, vector() gives (0, 10, 0), and the move's origin becomes (0, -5, 0).
    move.origin = frame.origin - move.vector(earlier.frame.origin);
    return move;
}

ShapeCache::CachedShape ShapeCache::readShape(const IFCAnyHandle& representation, ImportSession& session,
                                              const ShapeTarget& target, Reader reader) {
    CachedShape cached;
    ShapeTarget cacheTarget = target;
    // The reader writes to containers of this shape instead of the caller's, which may already
    // hold other shapes. What the caller left null stays null.
    if (target.group) cacheTarget.group = &cached.shape.graphics;
    if (const IFCImportManyExtrusionData* const solids = asSolids(target)) {
        cached.shape.solids = IFCImportManyExtrusionData(solids->getRules());
        cacheTarget.record = &cached.shape.solids;
    }
    const int readingsBefore = session.getReadingGuard().getReadings();
    cached.result = reader(representation, session, cacheTarget);
    cached.readings = session.getReadingGuard().getReadings() - readingsBefore;
    if (cacheTarget.record) cached.reason = cacheTarget.record->reason;
    return cached;
}

Err ShapeCache::readAndKeep(Variant& variant, const ReadingContext& context, const IFCAnyHandle& representation,
                            ImportSession& session, const ShapeTarget& target, Reader reader) {
    const int refusalsBefore = session.getReadingGuard().getRefusals();
    CachedShape cached = readShape(representation, session, target, reader);
    // A cancelled or refused reading may have gaps, which copies would repeat. Other errors are
    // kept along with whatever was read before them, so copies return the same error.
    const bool isComplete =
        cached.result != kImportCancelled && session.getReadingGuard().getRefusals() == refusalsBefore;
    if (isComplete) {
        if (canBeShared(target)) {
            turnIntoInstance(cached.shape.graphics, context.frame);
            // Copies are cheap now, so each of their nodes counts as only one reading.
            cached.readings = 0;
            forEachNode(cached.shape.graphics, [&](const GNode&, const Trf&) { ++cached.readings; });
        }
        // The context is replaced too, since later moves start from the frame of this reading. The
        // shape is copied because add() empties its argument. After an incomplete reading the
        // variant stays without a shape, and the next match tries again.
        variant = {context, cached};
    }
    return add(std::move(cached), target);
}

Err ShapeCache::add(CachedShape cached, const ShapeTarget& target) {
    if (target.group) target.group->attachSubNodes(cached.shape.graphics.detachSubNodesInOrder());
    if (IFCImportManyExtrusionData* const solids = asSolids(target)) {
        solids->append(std::move(cached.shape.solids));
        solids->reason = cached.reason;
    }
    return cached.result;
}

Err ShapeCache::read(const IFCAnyHandle& representation, ImportSession& session, const ShapeTarget& target,
                     Reader reader) {
    // Further variants of a shape, such as trees that lean in all directions, are read each time.
    constexpr std::size_t kMaxVariants = 8;
    if (!canBeCopied(target)) return reader(representation, session, target);

    ReadingGuard& guard = session.getReadingGuard();
    const ReadingContext context(session, target);
    std::list<Variant>& variants = shapes_[representation.stepId()];
    for (Variant& variant : variants) {
        const std::optional<Trf> move = context.findMove(variant.context);
        if (!move) continue;
        if (variant.cachedShape) {
            if (!guard.countCopyIfAllowed(variant.cachedShape->readings)) break;
            CachedShape copy = *variant.cachedShape;
            if (!move->isIdentity(0)) copy.shape.transform(*move);
            return add(std::move(copy), target);
        }
        return readAndKeep(variant, context, representation, session, target, reader);
    }
    // At the first reading just the context is noted, unless the shape can be shared. Of three
    // equal uses, the first calls the reader, the second reads and keeps, and the third copies.
    if (variants.size() < kMaxVariants) {
        variants.push_back({context});
        if (canBeShared(target)) return readAndKeep(variants.back(), context, representation, session, target, reader);
    }
    return reader(representation, session, target);
}

// --- outlines --------------------------------------------------------------------------------------------------------

namespace {

// While this object exists, readers use the outline's own coordinate system.
struct LocalCoordinates {
    ItfImportInfo& info;
    explicit LocalCoordinates(ItfImportInfo& info) : info(info) { info.pushIdentity(); }
    ~LocalCoordinates() { info.popTrf(); }
};

}    // namespace

// Returns false for frames that scale, because scaled loops may touch, or shrink to nothing.
static bool keepsSizes(const Trf& frame) {
    double scale = 0;
    return frame.isConformal(nullptr, &scale) && almostEqual(scale, 1);
}

Err ShapeCache::readOutline(const IFCAnyHandle& outline, ImportSession& session, std::vector<CurveLoops>& areas,
                            OutlineReader reader) {
    ImportInfoIFC& info = session.getImportInfoIFC();
    const Trf frame = getLocalFrame(info);
    if (!keepsSizes(frame)) return reader(outline, session, areas);
    // registerUse() makes empty entries in the same map, so an empty vector means that no areas
    // have been read yet. If the reader fails, the entry remains empty, the caller's areas are
    // unchanged, and a later call tries again.
    std::vector<CurveLoops>& cachedAreas = outlines_[outline.stepId()];
    if (cachedAreas.empty()) {
        const LocalCoordinates local(info);
        std::vector<CurveLoops> newAreas;
        if (Err err = reader(outline, session, newAreas)) return err;
        cachedAreas = std::move(newAreas);
    }
    for (const CurveLoops& area : cachedAreas) {
        CurveLoops& placed = areas.emplace_back();
        for (const CurveLoop& loop : area) {
            placed.emplace_back(loop.isOpen());
            for (const GCurve& curve : loop) placed.back().append(curve.transformed(frame));
        }
    }
    return 0;
}

bool ShapeCache::validateIfReused(const IFCAnyHandle& profile, const std::vector<CurveLoops>& areas,
                                  ImportSession& session) {
    if (!keepsSizes(getLocalFrame(session.getImportInfoIFC()))) return false;
    // An entry is absent before the first use, has no value after it, and holds the answer from
    // the second use on. False therefore means either that the loops failed the check or that
    // nothing is known yet.
    const auto [entry, isFirst] = profileValidity_.try_emplace(profile.stepId());
    if (isFirst) return false;
    if (!entry->second) {
        const XYZ normal = getLocalNormal(session.getImportInfoIFC());
        const auto isSimple = [](const CurveLoop& loop) {
            return !loop.isOpen() && loop.isValid() && !curveLoopIntersectsSelf(loop);
        };
        entry->second = std::ranges::all_of(areas, [&](const CurveLoops& area) {
            return std::ranges::all_of(area, isSimple) && !std::ranges::count(findInvalidLoops(area, normal), true);
        });
    }
    return *entry->second;
}
