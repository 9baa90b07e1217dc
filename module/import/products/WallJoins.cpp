#include "module/import/products/WallJoins.h"

#include "host/document/model/ADocument.h"
#include "host/elements/shells/VWall.h"
#include "module/common/IFCDiagnostics.h"
#include "module/common/NamedAttributes.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/session/ImportSession.h"
#include "module/import/shapes/ConnectionGeometry.h"

// --- one wall and where it ends --------------------------------------------------------------------------------------

namespace {

// Along the curves and beyond their ends.
bool intersectCurvesOnce(const GCurve& a, const GCurve& b, double& onA, double& onB) {
    std::vector<double> allOnA, allOnB;
    if (intersectCurves(a, b, allOnA, allOnB, true) != CurveMeeting::Point || allOnA.size() != 1) return false;
    onA = allOnA[0], onB = allOnB[0];
    return true;
}

bool meetOnce(const GCurve* a, const GCurve* b) {
    double onA = 0, onB = 0;
    return a && b && intersectCurvesOnce(*a, *b, onA, onB);
}

bool isBeyondEnds(double parameter) { return parameter < -kTolerance || parameter > 1 + kTolerance; }

bool isSquareOrStraight(const GCurve& wall, double at, const GCurve& connection) {
    constexpr double kTenthOfDegree = kPi / 1800;
    const double cosine = std::abs(vecDot(wall.evaluate(at, true).tangent, connection.evaluate(0, true).tangent));
    return cosine < kTenthOfDegree || cosine > 1 - kTenthOfDegree;
}

}  // namespace

Err classifyWallJoinEnd(const WallJoinSide& wall, const WallJoinSide& other, int& end, WallJoinType& type, bool& first) {
    double at = 0, unused = 0;
    if (!intersectCurvesOnce(*wall.line, *wall.connection, at, unused)) return 1;
    if (std::abs(at - 0.5) < 0.05 || (end == 1 && at < 0.5) || (end == 0 && at > 0.5)) return 1;
    at = std::clamp(at, 0., 1.);

    const bool isSquare = isSquareOrStraight(*wall.line, at, *wall.connection);
    WallJoinType found = !isSquare ? WallJoinType::Mitre : type == WallJoinType::Mitre ? WallJoinType::SquaredOff : WallJoinType::Butt;
    first = !isSquare || at < kTolerance || at > 1 - kTolerance;
    if (other.line) {
        double onWall = 0, onOther = 0;
        if (!intersectCurvesOnce(*wall.line, *other.line, onWall, onOther)) return 1;
        // The one that reaches the other's line runs through.
        if (!isBeyondEnds(onWall) && isBeyondEnds(onOther)) {
            first = true;
            if (type == WallJoinType::Mitre && found == WallJoinType::Butt) found = WallJoinType::SquaredOff;
            else if (type == WallJoinType::Mitre && found == WallJoinType::Mitre && !meetOnce(wall.connection, other.line)) found = WallJoinType::Butt;
        } else if (isBeyondEnds(onWall) && !isBeyondEnds(onOther)) {
            first = false;
            if (found == WallJoinType::Mitre && type == WallJoinType::Butt) found = WallJoinType::SquaredOff;
            else if (found == WallJoinType::Mitre && type == WallJoinType::Mitre && !meetOnce(other.connection, wall.line)) found = WallJoinType::Butt;
        }
    }
    end = at >= 0.5;
    type = found;
    return 0;
}

// --- two walls of a file ---------------------------------------------------------------------------------------------

namespace {

// Fails for ends that meet somewhere along a path, and for things that aren't walls.
Err readPair(const IFCAnyHandle& relation, IFCWallPairJoin& pair) {
    const IFCAnyHandle relating = relation.get("RelatingElement"), related = relation.get("RelatedElement");
    if (!relating.isType(IFCEntityType::IfcWall) || !related.isType(IFCEntityType::IfcWall) || relating == related) return 1;
    const auto readEnd = [&](const char* attribute, bool& isEnd) -> Err {
        const AString type = relation.getEnum(attribute);
        isEnd = type.compareNoCase("ATEND") == 0;
        return isEnd || type.compareNoCase("ATSTART") == 0 ? 0 : 1;
    };
    pair.first = relating.stepId(), pair.second = related.stepId();
    return readEnd("RelatingConnectionType", pair.firstEnd) || readEnd("RelatedConnectionType", pair.secondEnd) ? 1 : 0;
}

// The lines along which the wall may be connected: that of the file, or the sides of its outline.
Err readConnections(const IFCAnyHandle& relation, const GCurve& line, const CurveLoop& outline, ImportSession& session, CurveLoop& lines) {
    const IFCAnyHandle geometry = relation.get("ConnectionGeometry");
    if (!geometry.isType(IFCEntityType::IfcConnectionCurveGeometry)) {
        lines = outline;
        return outline.numCurves() == 4 ? 0 : 1;
    }
    std::vector<CurveLoop> found;
    if (Err err = readConnectionGeometry(geometry, session, found)) return err;
    lines = std::move(found[0]);
    if (lines.numCurves() != 1 || !lines.isOpen()) return 1;
    lines.move({0, 0, line.getEnd(0).z - lines.first()->getEnd(0).z});    // files draw it in plan
    return 0;
}

}  // namespace

void IFCWallJoinHints::add(const IFCAnyHandle& wall, const GCurve& line, const CurveLoop& outline, bool isFlipped, ImportSession& session) {
    walls_.push_back(wall.stepId());
    int side = 0;
    for (const char* attribute : {"ConnectedTo", "ConnectedFrom"}) {
        IFCHandleSet relations;
        wall.getIfExist(attribute, relations);
        for (const IFCAnyHandle& relation : relations)
            if (relation.isType(IFCEntityType::IfcRelConnectsPathElements)) addSide(relation, side, line, outline, isFlipped, session);
        ++side;
    }
}

// What the two walls say of a joint must go together, or nothing is known of it.
void IFCWallJoinHints::addSide(const IFCAnyHandle& relation, int side, const GCurve& line, const CurveLoop& outline, bool isFlipped,
                               ImportSession& session) {
    IFCWallPairJoin pair;
    if (readPair(relation, pair)) return;
    if (!hints_.contains(pair)) {
        pair.reverse();
        if (hints_.contains(pair)) side = 1 - side;
        else pair.reverse();
    }
    const auto known = hints_.find(pair);
    const bool isSecond = known != hints_.end();
    IFCWallPairData data = isSecond ? known->second : IFCWallPairData();
    if (isSecond) hints_.erase(known);

    CurveLoop connections;
    if (readConnections(relation, line, outline, session, connections)) return;
    const bool isAtEnd = (side == 0 ? pair.firstEnd : pair.secondEnd) != isFlipped;
    for (const GCurve& connection : connections) {
        int end = isAtEnd;
        WallJoinType type = data.type;
        bool first = true;
        if (connection.curveType() != CurveType::Line ||
            classifyWallJoinEnd({&line, &connection}, {data.wallCurve.get(), data.connectionCurve.get()}, end, type, first)) continue;
        data.ends[side] = end;
        data.type = type;
        data.complete = isSecond;
        if (!isSecond) data.wallCurve = line.copy(), data.connectionCurve = connection.copy();
        if (first != (side == 0)) pair.reverse(), std::swap(data.ends[0], data.ends[1]);
        hints_.insert_or_assign(pair, std::move(data));
        return;
    }
}

// --- the walls of the document ---------------------------------------------------------------------------------------

namespace {

// The ends that are joined there already, or this one.
WallJoin getJoint(const ADocument& document, const WallEnd& at) {
    const WallJoin& known = document.getElementAs<VWall>(at.wallId)->getJoin(at.end);
    return known.isEmpty() ? WallJoin{WallJoinType::Butt, {at}} : known;
}

void join(ADocument& document, const WallEnd& first, const WallEnd& second, WallJoinType type) {
    WallJoin joint = getJoint(document, first);
    joint.type = type;
    for (const WallEnd& end : getJoint(document, second).ends)
        if (std::ranges::find(joint.ends, end) == joint.ends.end()) joint.ends.push_back(end);
    const auto mine = std::ranges::find(joint.ends, first), other = std::ranges::find(joint.ends, second);
    if (other < mine) std::iter_swap(mine, other);
    (void)joinWalls(document, joint);    // a neighbour that is gone by now leaves nothing to join
}

}  // namespace

void IFCWallJoinHints::apply(ImportSession& session) const {
    ADocument& document = *session.getDocument();
    const auto findWall = [&](int number) { return document.getElementAs<VWall>(session.getCreators().findElementId(number)); };
    for (const auto& [pair, data] : hints_) {
        const VWall *first = findWall(pair.first), *second = findWall(pair.second);
        if (data.complete && first && second && first->keepsEnds() && second->keepsEnds())
            join(document, {first->getId(), data.ends[0]}, {second->getId(), data.ends[1]}, data.type);
    }
    // The host finds those of which the file says nothing.
    std::map<ElementId, std::vector<ElementId>> byLevel;
    for (int number : walls_)
        if (const VWall* wall = findWall(number); wall && wall->keepsEnds()) byLevel[wall->findLevelId()].push_back(wall->getId());
    for (const auto& [level, walls] : byLevel)
        if (DocumentJoinHandler(document).forceAutojoin(walls)) dbgWarn("IFC: The walls of a storey can't be joined.");
}
