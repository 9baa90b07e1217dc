#include "host/geometry/kernel/SolidMessage.h"

#include <algorithm>

#include "host/geometry/curves/ExtrudedSurf.h"
#include "host/geometry/curves/GSplines.h"
#include "host/geometry/curves/RuledSurf.h"
#include "host/geometry/curves/SurfRev.h"
#include "host/geometry/solids/GeometryBuilder.h"

// --- curves ----------------------------------------------------------------------------------------------

namespace {

struct CurveBounds {
    bool isBound;
    double start, end;
};

struct ConicShape {
    XYZ center, x, y;
    double a, b;
};

bool writeCurve(const GCurve& curve, MessageWriter& message) {
    message.add(curve.curveType());
    message.add(CurveBounds{curve.isBound(), curve.getEndParam(0), curve.getEndParam(1)});
    if (const auto* line = dynamic_cast<const GLine*>(&curve)) {
        message.add(line->getOrigin()), message.add(line->getDirection());
    } else if (const auto* conic = dynamic_cast<const GConic*>(&curve)) {
        ConicShape shape{conic->getCenter(), conic->getXVec(), conic->getYVec(), 0, 0};
        conic->getRadii(shape.a, shape.b);
        message.add(shape);
    } else if (const auto* spline = dynamic_cast<const GNurbSpline*>(&curve)) {
        message.add(spline->getDegree());
        message.addListWithSize(spline->getControlPoints()), message.addListWithSize(spline->getKnots()),
            message.addListWithSize(spline->getWeights());
    } else {
        return false;
    }
    return true;
}

std::unique_ptr<GCurve> readCurveShape(CurveType type, MessageReader& message) {
    if (type == CurveType::Line) {
        const XYZ origin = message.read<XYZ>(), direction = message.read<XYZ>();
        auto line = std::make_unique<GLine>(false, origin, direction);
        line->changeVec(direction);    // exactly, without rounding
        return line;
    }
    if (type == CurveType::Spline) {
        const int degree = message.read<int>();
        auto points = message.readListWithSize<XYZ>();
        auto knots = message.readListWithSize<double>(), weights = message.readListWithSize<double>();
        const bool isValid = degree > 0 && points.size() > static_cast<std::size_t>(degree) &&
                             weights.size() == points.size() && knots.size() == points.size() + degree + 1;
        return isValid ? std::make_unique<GNurbSpline>(degree, std::move(points), std::move(knots), std::move(weights))
                       : nullptr;
    }
    const auto [center, x, y, a, b] = message.read<ConicShape>();
    if (type == CurveType::Arc) return std::make_unique<GArc>(center, a, x, y);
    if (type == CurveType::Ellipse) return std::make_unique<GEllipse>(center, a, b, x, y);
    return nullptr;
}

std::unique_ptr<GCurve> readCurve(MessageReader& message) {
    const auto type = message.read<CurveType>();
    const auto bounds = message.read<CurveBounds>();
    std::unique_ptr<GCurve> curve = readCurveShape(type, message);
    if (!curve || message.isDamaged()) {
        message.setDamaged();
        return nullptr;
    }
    curve->boundCurve(bounds.start, bounds.end);
    if (!bounds.isBound) curve->unBoundCurve();
    return curve;
}

}    // namespace

// --- surfaces --------------------------------------------------------------------------------------------

namespace {

struct CylinderShape {
    XYZ center, x, axis;
    double radius;
};

bool writeSurface(const Surface& surface, MessageWriter& message) {
    if (const auto* cylinder = dynamic_cast<const CylSurf*>(&surface)) {
        message.add(SurfaceType::Cylinder);
        message.add(CylinderShape{cylinder->getCenter(), cylinder->evaluate({0, 0}).normal, cylinder->getAxis(),
                                  cylinder->getRadius()});
        return true;
    }
    if (const auto* extruded = dynamic_cast<const ExtrudedSurf*>(&surface)) {
        message.add(SurfaceType::Extruded), message.add(extruded->getDirection());
        return writeCurve(extruded->getCurve(), message);
    }
    if (const auto* revolution = dynamic_cast<const SurfRev*>(&surface)) {
        message.add(SurfaceType::Revolution), message.add(revolution->getCenter()), message.add(revolution->getAxis());
        return writeCurve(revolution->getCurve(), message);
    }
    if (const auto* ruled = dynamic_cast<const RuledSurf*>(&surface)) {
        message.add(SurfaceType::Ruled);
        return writeCurve(ruled->getFirst(), message) && writeCurve(ruled->getSecond(), message);
    }
    if (const auto* stretched = dynamic_cast<const StretchedSurf*>(&surface)) {
        message.add(SurfaceType::Stretched), message.add(stretched->getTrf());
        return writeSurface(stretched->getOriginal(), message);
    }
    return false;
}

std::shared_ptr<const Surface> readSurface(MessageReader& message) {
    switch (message.read<SurfaceType>()) {
        case SurfaceType::Plane: break;    // planes are part of the FaceRecord
        case SurfaceType::Cylinder: {
            const auto [center, x, axis, radius] = message.read<CylinderShape>();
            return std::make_shared<CylSurf>(center, radius, x, axis);
        }
        case SurfaceType::Extruded: {
            const XYZ direction = message.read<XYZ>();
            std::unique_ptr<GCurve> curve = readCurve(message);
            return curve ? std::make_shared<ExtrudedSurf>(std::move(curve), direction) : nullptr;
        }
        case SurfaceType::Revolution: {
            const XYZ center = message.read<XYZ>(), axis = message.read<XYZ>();
            std::unique_ptr<GCurve> curve = readCurve(message);
            return curve ? std::make_shared<SurfRev>(std::move(curve), center, axis) : nullptr;
        }
        case SurfaceType::Ruled: {
            std::unique_ptr<GCurve> first = readCurve(message), second = readCurve(message);
            return first && second ? std::make_shared<RuledSurf>(std::move(first), std::move(second)) : nullptr;
        }
        case SurfaceType::Stretched: {
            const Trf trf = message.read<Trf>();
            std::shared_ptr<const Surface> original = readSurface(message);
            return original ? std::make_shared<StretchedSurf>(std::move(original), trf) : nullptr;
        }
    }
    return nullptr;
}

}    // namespace

// --- solids ----------------------------------------------------------------------------------------------

class GeometryBuilder::Serializer {
public:
    static bool write(const Geometry& solid, SurfaceTable& surfaces, MessageWriter& message) {
        message.addListWithSize(solid.points_), message.addListWithSize(solid.edges_);
        message.addListWithSize(solid.loops_), message.addListWithSize(solid.uses_);
        message.add(solid.curves_.size());
        for (const Geometry::EdgeCurve& curve : solid.curves_) {
            if (!writeCurve(*curve.curve, message)) return false;
            message.addListWithSize(curve.innerPoints);
        }
        message.add(solid.faces_.size());
        for (const Face& face : solid.faces_)
            if (!writeFace(face, surfaces, message)) return false;
        message.add(solid.nextId_), message.add(solid.volume_);
        return true;
    }

    static bool read(MessageReader& message, SurfaceTable& surfaces, Geometry& solid) {
        solid.points_ = message.readListWithSize<XYZ>(), solid.edges_ = message.readListWithSize<Edge>();
        solid.loops_ = message.readListWithSize<EdgeLoop>(), solid.uses_ = message.readListWithSize<EdgeUse>();
        for (auto count = message.read<std::size_t>(); count > 0 && !message.isDamaged(); --count) {
            std::shared_ptr<const GCurve> curve = readCurve(message);
            solid.curves_.push_back({std::move(curve), message.readListWithSize<XYZ>()});
        }
        for (auto count = message.read<std::size_t>(); count > 0 && !message.isDamaged(); --count)
            readFace(message, surfaces, solid);
        solid.nextId_ = message.read<int>(), solid.volume_ = message.read<double>();
        solid.setOwnerOfParts();
        return !message.isDamaged() && hasValidIndices(solid);
    }

private:
    struct FaceRecord {
        XYZ x, y, normal, origin;
        Envelope envelope;
        FaceHist hist;
        std::optional<GFilling> filling;
        std::int32_t surface, firstLoop, numLoops, id, displayCode;
        ElementId materialId, renderStyleId, gStyleId;
        bool isReversed;
    };

    static bool writeFace(const Face& face, SurfaceTable& surfaces, MessageWriter& message) {
        FaceRecord record{.envelope = face.envelope_,
                          .hist = face.hist_,
                          .filling = face.filling_,
                          .surface = -1,
                          .firstLoop = face.firstLoop_,
                          .numLoops = face.numLoops_,
                          .id = face.getId(),
                          .displayCode = face.getDisplayCode(),
                          .materialId = face.materialId_,
                          .renderStyleId = face.renderStyleId_,
                          .gStyleId = face.getGStyleId(),
                          .isReversed = face.isReversed_};
        face.plane_.getVecs(record.x, record.y, record.normal, record.origin);
        if (face.surface_) record.surface = surfaces.find(face.surface_);
        message.add(record);
        if (record.surface != surfaces.size()) return true;
        surfaces.add(face.surface_);
        return writeSurface(*face.surface_, message);
    }

    static void readFace(MessageReader& message, SurfaceTable& surfaces, Geometry& solid) {
        const auto record = message.read<FaceRecord>();
        Face& face = solid.faces_.emplace_back();
        face.plane_ = {record.x, record.y, record.normal, record.origin};
        face.envelope_ = record.envelope, face.hist_ = record.hist, face.filling_ = record.filling;
        face.firstLoop_ = record.firstLoop, face.numLoops_ = record.numLoops, face.isReversed_ = record.isReversed;
        face.materialId_ = record.materialId, face.renderStyleId_ = record.renderStyleId;
        face.setId(record.id), face.setDisplayCode(record.displayCode), face.setGStyleId(record.gStyleId);
        if (record.surface < 0) return;
        if (record.surface == surfaces.size()) surfaces.add(readSurface(message));
        if (record.surface < surfaces.size()) face.surface_ = surfaces[record.surface];
        if (!face.surface_) message.setDamaged();
    }

    // Checks the indices in a received solid. A process whose memory the kernel has damaged may send anything.
    static bool hasValidIndices(const Geometry& solid) {
        const auto isIn = [](std::int64_t i, const auto& list) { return i >= 0 && i < std::ssize(list); };
        const auto areIn = [](std::int64_t first, std::int64_t count, const auto& list) {
            return first >= 0 && count >= 0 && first + count <= std::ssize(list);
        };
        const auto isValidLoop = [&](const EdgeLoop& loop) {
            return isIn(loop.face_, solid.faces_) && areIn(loop.firstUse_, loop.numUses_, solid.uses_) &&
                   std::ranges::all_of(std::span(solid.uses_).subspan(loop.firstUse_, loop.numUses_),
                                       [&](const EdgeUse& use) { return isIn(use.edge, solid.edges_); });
        };
        const auto isValidEdge = [&](const Edge& edge) {
            return std::ranges::all_of(edge.points_, [&](int i) { return isIn(i, solid.points_); }) &&
                   std::ranges::all_of(edge.loops_, [&](int i) { return i == -1 || isIn(i, solid.loops_); }) &&
                   (edge.curve_ == -1 || isIn(edge.curve_, solid.curves_));
        };
        return std::ranges::all_of(solid.loops_, isValidLoop) && std::ranges::all_of(solid.edges_, isValidEdge) &&
               std::ranges::all_of(solid.faces_, [&](const Face& face) {
                   return areIn(face.firstLoop_, face.numLoops_, solid.loops_);
               });
    }
};

bool writeSolid(const Geometry& solid, SurfaceTable& surfaces, MessageWriter& message) {
    return GeometryBuilder::Serializer::write(solid, surfaces, message);
}
bool readSolid(MessageReader& message, SurfaceTable& surfaces, Geometry& solid) {
    return GeometryBuilder::Serializer::read(message, surfaces, solid);
}
