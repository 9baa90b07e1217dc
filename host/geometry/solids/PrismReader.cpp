#include "host/geometry/solids/PrismReader.h"

#include <algorithm>

#include "host/geometry/curves/ExtrudedSurf.h"

bool isPrismSide(const Face& side, const XYZ& direction) {
    if (side.isPlanar()) return vecsAreOrthogonal(side.getPlane().getNorm(), direction);
    if (const auto* cylinder = dynamic_cast<const CylSurf*>(&side.getSurface()))
        return vecsAreParallel(cylinder->getAxis(), direction);
    const auto* extruded = dynamic_cast<const ExtrudedSurf*>(&side.getSurface());
    return extruded && vecsAreParallel(extruded->getDirection(), direction);
}

std::vector<XYZ> findExtrusionDirections(const Geometry& solid) {
    for (const Face& face : solid.faces()) {
        if (face.isPlanar()) continue;
        if (const auto* cylinder = dynamic_cast<const CylSurf*>(&face.getSurface())) return {cylinder->getAxis()};
        if (const auto* extruded = dynamic_cast<const ExtrudedSurf*>(&face.getSurface()))
            return {extruded->getDirection()};
        return {};
    }
    std::vector<XYZ> directions;
    if (solid.edges().empty()) return directions;
    const int corner = solid.edges().front().getEndNumber(0);
    for (const Edge& edge : solid.edges())
        if (edge.getEndNumber(0) == corner || edge.getEndNumber(1) == corner)
            directions.push_back(solid.points()[edge.getEndNumber(1)] - solid.points()[edge.getEndNumber(0)]);
    std::ranges::stable_partition(directions, [](const XYZ& direction) {
        return vecsAreParallel(direction, {0, 0, 1});
    });
    return directions;
}

Err PrismReader::read(const Geometry& solid, const XYZ& direction) {
    std::vector<const Face*> faces;
    for (const Face& face : solid.faces()) {
        if (face.numLoops() != 1 && isPrismSide(face, direction)) return 1;
        faces.push_back(&face);
    }
    return read(faces, direction);
}

Err PrismReader::read(std::span<const Face* const> faces, const XYZ& direction) {
    direction_ = direction;
    if (Err err = vecUnit(direction_)) return err;
    const Face* ends[2] = {nullptr, nullptr};
    int numEnds = 0, numSides = 0;
    for (const Face* face : faces) {
        if (isPrismSide(*face, direction_)) {
            if (face->getLoop(0).numEdges() != 4) return 1;    // a notch adds edges to a side
            ++numSides;
        } else if (numEnds == 2 || !face->isPlanar()) {
            return 1;
        } else {
            ends[numEnds++] = face;
        }
    }
    if (numEnds != 2) return 1;
    for (int l = 0; l < ends[0]->numLoops(); ++l) numSides -= ends[0]->getLoop(l).numEdges();
    if (numSides != 0) return 1;
    if (vecDot(ends[0]->getOutwardNormal(), direction_) > 0) std::swap(ends[0], ends[1]);
    std::ranges::copy(ends, ends_);
    return 0;
}

Err PrismReader::read(const Geometry& solid) {
    for (const XYZ& direction : findExtrusionDirections(solid))
        if (read(solid, direction) == 0) return 0;
    return 1;
}

bool PrismReader::hasParallelEnds() const {
    return vecsAreParallel(ends_[0]->getPlane().getNorm(), ends_[1]->getPlane().getNorm());
}

std::vector<CurveLoop> PrismReader::getProfile() const {
    std::vector<const EdgeLoop*> outer, inner;
    ends_[0]->getOuterLoops(outer, inner);
    std::vector<CurveLoop> profile;
    for (const auto* loops : {&outer, &inner})
        for (const EdgeLoop* loop : *loops) profile.push_back(convertEdgeLoopToCurveLoop(*loop));
    return profile;
}

double PrismReader::getDepth() const {
    const XYZ normal = ends_[0]->getPlane().getNorm();
    return vecDot(ends_[1]->getPlane().getOrigin() - ends_[0]->getPlane().getOrigin(), normal) /
           vecDot(direction_, normal);
}
