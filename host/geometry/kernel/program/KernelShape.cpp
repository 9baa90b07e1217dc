#include "host/geometry/kernel/program/KernelShape.h"

#include <algorithm>
#include <optional>

#include <BRepGProp.hxx>
#include <BRepTools.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <Geom2d_Curve.hxx>
#include <GProp_GProps.hxx>
#include <ElSLib.hxx>
#include <Geom2d_Line.hxx>
#include <Geom_ConicalSurface.hxx>
#include <Geom_ElementarySurface.hxx>
#include <Geom_Line.hxx>
#include <Geom_Plane.hxx>
#include <GeomProjLib.hxx>
#include <TopExp.hxx>
#include <TopExp_Explorer.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Edge.hxx>
#include <TopoDS_Shell.hxx>
#include <TopoDS_Solid.hxx>
#include <TopoDS_Vertex.hxx>
#include <TopoDS_Wire.hxx>

#include "host/geometry/kernel/program/KernelSurfaces.h"
#include "host/geometry/solids/GeometryBuilder.h"

// --- to the kernel ---------------------------------------------------------------------------------------

namespace {

constexpr double kKernelTolerance = 1e-7;

class KernelWriter {
public:
    explicit KernelWriter(const Geometry& solid)
        : solid_(solid), vertices_(solid.points().size()), edges_(solid.edges().size()) {}

    TopoDS_Solid write(std::vector<KernelFace>& faces) {
        TopoDS_Shell shell;
        builder_.MakeShell(shell);
        for (const Face& face : solid_.faces()) {
            KernelFace& kernelFace = faces.emplace_back();
            kernelFace.source = &face;
            if (!writeFace(face, kernelFace)) return {};
            builder_.Add(shell, kernelFace.face);
        }
        shell.Closed(true);
        TopoDS_Solid solid;
        builder_.MakeSolid(solid);
        builder_.Add(solid, shell);
        return solid;
    }

private:
    const TopoDS_Vertex& vertexOf(int number) {
        TopoDS_Vertex& vertex = vertices_[number];
        if (vertex.IsNull()) builder_.MakeVertex(vertex, toKernel(solid_.points()[number]), kKernelTolerance);
        return vertex;
    }

    // Converts edge `i` of a loop. `kernelEdge` has the edge's own direction, not the loop's.
    bool writeEdge(const EdgeLoop& loop, int i, TopoDS_Edge& kernelEdge) {
        const Edge& edge = loop.getEdge(i);
        TopoDS_Edge& storedEdge = edges_[&edge - solid_.edges().data()];
        if (storedEdge.IsNull()) {
            const std::unique_ptr<GCurve> curve = edge.convertToCrv();
            double start = 0, end = 0;
            const Handle(Geom_Curve) kernelCurve = makeKernelCurve(*curve, start, end);
            if (kernelCurve.IsNull()) return false;
            const int next = (i + 1) % loop.numEdges();
            int ends[] = {loop.getStartNumber(i), loop.getStartNumber(next)};
            if (loop.isReversed(i)) std::swap(ends[0], ends[1]);
            builder_.MakeEdge(storedEdge, kernelCurve, kKernelTolerance);
            builder_.Add(storedEdge, vertexOf(ends[0]).Oriented(TopAbs_FORWARD));
            builder_.Add(storedEdge, vertexOf(ends[1]).Oriented(TopAbs_REVERSED));
            builder_.Range(storedEdge, start, end);
            // In the host, points may lie beside their curves, within kVertexTolerance.
            for (int k : {0, 1}) {
                const double gap =
                    kernelCurve->Value(k == 0 ? start : end).Distance(toKernel(solid_.points()[ends[k]]));
                if (gap > kKernelTolerance) builder_.UpdateVertex(vertexOf(ends[k]), 1.01 * gap);
            }
        }
        kernelEdge = storedEdge;
        return true;
    }

    bool writeFace(const Face& face, KernelFace& kernelFace) {
        const Handle(Geom_Surface) surface = makeKernelSurface(face);
        if (surface.IsNull()) return false;
        builder_.MakeFace(kernelFace.face, surface, kKernelTolerance);
        std::vector<std::vector<TopoDS_Edge>> loops;
        for (int l = 0; l < face.numLoops(); ++l) {
            std::vector<TopoDS_Edge>& loop = loops.emplace_back();
            for (int i = 0; i < face.getLoop(l).numEdges(); ++i) {
                TopoDS_Edge edge;
                if (!writeEdge(face.getLoop(l), i, edge)) return false;
                loop.push_back(
                    TopoDS::Edge(edge.Oriented(face.getLoop(l).isReversed(i) ? TopAbs_REVERSED : TopAbs_FORWARD)));
            }
            if (!face.isPlanar() && !addParameterCurves(loop, face, surface, kernelFace.face)) return false;
        }
        if (!face.isPlanar())
            kernelFace.hasOppositeNormal = haveOppositeNormals(face, loops[0][0], surface, kernelFace.face);
        // In the kernel, outer loops always run counter-clockwise about the surface's normal. A face that points the
        // other way is reversed as a whole.
        const bool isReversed = face.isReversed() != kernelFace.hasOppositeNormal;
        for (std::vector<TopoDS_Edge>& loop : loops) {
            TopoDS_Wire wire;
            builder_.MakeWire(wire);
            for (const TopoDS_Edge& edge : loop)
                builder_.Add(wire,
                             edge.Oriented(isReversed ? TopAbs::Reverse(edge.Orientation()) : edge.Orientation()));
            wire.Closed(true);
            builder_.Add(kernelFace.face, wire);
        }
        if (isReversed) kernelFace.face.Reverse();
        return true;
    }

    // Returns the angle of a face's centre about the axis of its cylinder, cone or sphere, or nothing for other
    // surfaces. Relative to it, the angle of each edge is unambiguous.
    static std::optional<double> findMiddleAngle(const Face& face, const Handle(Geom_Surface)& surface) {
        const auto elementarySurface = Handle(Geom_ElementarySurface)::DownCast(surface);
        if (elementarySurface.IsNull()) return {};
        const gp_Ax3& axes = elementarySurface->Position();
        const gp_Vec toCenter(axes.Location(), toKernel(face.evaluateAtCenterOfEnvelope().point));
        return std::atan2(toCenter.Dot(axes.YDirection()), toCenter.Dot(axes.XDirection()));
    }

    // Returns a line on a cone as a curve in the cone's parameters. The kernel can't do this reliably: with national
    // grid coordinates, the line misses the apex, and could get any angle there.
    static Handle(Geom2d_Curve) makeParameterCurveOnCone(const gp_Cone& cone, const Geom_Line& line, double start,
                                                         double end) {
        double angle = 0, vAtMiddle = 0, angleAtEnd = 0, vAtEnd = 0;
        ElSLib::Parameters(cone, line.Value((start + end) / 2), angle, vAtMiddle);
        ElSLib::Parameters(cone, line.Value(end), angleAtEnd, vAtEnd);
        const double sign = vAtEnd > vAtMiddle ? 1 : -1;
        return new Geom2d_Line({angle, vAtEnd - sign * end}, {0, sign});
    }

    // Adds to each edge its curve in the surface's parameters, which the kernel also needs. Each curve starts where the
    // one before ends, except at a pole, where an additional edge connects them.
    bool addParameterCurves(std::vector<TopoDS_Edge>& loop, const Face& face, const Handle(Geom_Surface)& surface,
                            const TopoDS_Face& kernelFace) {
        const std::optional<double> middleAngle = findMiddleAngle(face, surface);
        const auto cone = Handle(Geom_ConicalSurface)::DownCast(surface);
        gp_Pnt2d previousEnd, loopStart;
        std::vector<TopoDS_Edge> completeLoop;
        const auto findEnds = [](const Handle(Geom2d_Curve)& parameterCurve, const TopoDS_Edge& edge, double start,
                                 double end, gp_Pnt2d& from, gp_Pnt2d& to) {
            from = parameterCurve->Value(edge.Orientation() == TopAbs_REVERSED ? end : start);
            to = parameterCurve->Value(edge.Orientation() == TopAbs_REVERSED ? start : end);
        };
        for (const TopoDS_Edge& edge : loop) {
            double start = 0, end = 0, tolerance = kKernelTolerance;
            const Handle(Geom_Curve) curve = BRep_Tool::Curve(edge, start, end);
            const auto line = Handle(Geom_Line)::DownCast(curve);
            const Handle(Geom2d_Curve) parameterCurve =
                !cone.IsNull() && !line.IsNull() ? makeParameterCurveOnCone(cone->Cone(), *line, start, end)
                                                 : GeomProjLib::Curve2d(curve, start, end, surface, tolerance);
            if (parameterCurve.IsNull()) return false;
            gp_Pnt2d from, to;
            findEnds(parameterCurve, edge, start, end, from, to);
            if (completeLoop.empty()) previousEnd = from;
            const double offset = middleAngle ? *middleAngle - (from.X() + to.X()) / 2 : previousEnd.X() - from.X();
            const auto roundToPeriods = [](double distance, double period) {
                return period * std::round(distance / period);
            };
            const gp_Vec2d shift(
                surface->IsUPeriodic() ? roundToPeriods(offset, surface->UPeriod()) : 0,
                surface->IsVPeriodic() ? roundToPeriods(previousEnd.Y() - from.Y(), surface->VPeriod()) : 0);
            parameterCurve->Translate(shift);
            from.Translate(shift);
            to.Translate(shift);
            if (completeLoop.empty()) loopStart = from;
            else if (previousEnd.Distance(from) > 1e-3)
                completeLoop.push_back(makePoleEdge(previousEnd, from, edge, kernelFace));
            builder_.UpdateEdge(edge, parameterCurve, kernelFace, std::max(tolerance, kKernelTolerance));
            completeLoop.push_back(edge);
            previousEnd = to;
        }
        if (previousEnd.Distance(loopStart) > 1e-3)
            completeLoop.push_back(makePoleEdge(previousEnd, loopStart, loop.front(), kernelFace));
        loop = std::move(completeLoop);
        return true;
    }

    // Makes the edge of zero length at a pole, where a single point is a whole line in the surface's parameters.
    TopoDS_Edge makePoleEdge(const gp_Pnt2d& from, const gp_Pnt2d& to, const TopoDS_Edge& next,
                             const TopoDS_Face& face) {
        TopoDS_Edge pole;
        builder_.MakeEdge(pole);
        const TopoDS_Vertex at = TopExp::FirstVertex(next, true);
        builder_.Add(pole, at.Oriented(TopAbs_FORWARD));
        builder_.Add(pole, at.Oriented(TopAbs_REVERSED));
        const gp_Vec2d step(from, to);
        builder_.UpdateEdge(pole, new Geom2d_Line(from, gp_Dir2d(step)), face, kKernelTolerance);
        builder_.Range(pole, face, 0, step.Magnitude());
        builder_.Degenerated(pole, true);
        return pole;
    }

    // Returns whether the kernel's surface and the face's own one have opposite normals at the middle of the edge.
    bool haveOppositeNormals(const Face& face, const TopoDS_Edge& edge, const Handle(Geom_Surface)& surface,
                             const TopoDS_Face& kernelFace) const {
        double start = 0, end = 0;
        const gp_Pnt2d at = BRep_Tool::CurveOnSurface(edge, kernelFace, start, end)->Value((start + end) / 2);
        gp_Pnt point;
        gp_Vec du, dv;
        surface->D1(at.X(), at.Y(), point, du, dv);
        const gp_Vec normal = du.Crossed(dv);
        UV atPoint;
        (void)face.getSurface().projectPntToSurf(fromKernel(point), atPoint);    // can't fail, as the point lies on it
        return vecDot(face.getSurface().evaluate(atPoint).normal, {normal.X(), normal.Y(), normal.Z()}) < 0;
    }

    const Geometry& solid_;
    BRep_Builder builder_;
    std::vector<TopoDS_Vertex> vertices_;
    std::vector<TopoDS_Edge> edges_;
};

}    // namespace

TopoDS_Shape writeKernelShape(const Geometry& solid, std::vector<KernelFace>& faces) {
    return KernelWriter(solid).write(faces);
}

// --- from the kernel -------------------------------------------------------------------------------------

namespace {

using SourceFinder = std::function<const KernelFace*(const TopoDS_Face&)>;

class KernelReader {
public:
    KernelReader(const TopoDS_Shape& shape, const SourceFinder& findSource, Geometry& solid)
        : shape_(shape), findSource_(findSource), builder_(solid) {}

    Err run() {
        TopExp::MapShapes(shape_, TopAbs_VERTEX, vertices_);
        for (TopExp_Explorer edges(shape_, TopAbs_EDGE); edges.More(); edges.Next())
            if (isBoundaryEdge(edges.Current())) edges_.Add(edges.Current());
        TopExp::MapShapes(shape_, TopAbs_FACE, faces_);
        for (int i = 1; i <= vertices_.Extent(); ++i)
            builder_.addPoint(fromKernel(BRep_Tool::Pnt(TopoDS::Vertex(vertices_(i)))));
        for (int i = 1; i <= edges_.Extent(); ++i) readEdge(TopoDS::Edge(edges_(i)));
        for (int i = 1; i <= faces_.Extent(); ++i)
            if (Err err = readFace(TopoDS::Face(faces_(i)))) return err;
        GProp_GProps measures;
        // By default, the kernel's volume of curved solids may be off by several per cent.
        BRepGProp::VolumeProperties(shape_, measures, 1e-4);
        builder_.finish(measures.Mass() > 0 ? measures.Mass() : -1);
        return 0;
    }

private:
    int numberOf(const TopoDS_Vertex& vertex) const { return vertices_.FindIndex(vertex) - 1; }

    void readEdge(const TopoDS_Edge& orientedEdge) {
        const TopoDS_Edge edge = TopoDS::Edge(orientedEdge.Oriented(TopAbs_FORWARD));
        const int from = numberOf(TopExp::FirstVertex(edge)), to = numberOf(TopExp::LastVertex(edge));
        double start = 0, end = 0;
        const Handle(Geom_Curve) curve = BRep_Tool::Curve(edge, start, end);
        const bool isLine = !Handle(Geom_Line)::DownCast(curve).IsNull();
        edgeNumbers_.push_back(isLine ? builder_.addEdge(from, to)
                                      : builder_.addEdge(from, to, readKernelCurve(curve, start, end)));
    }

    Err readFace(const TopoDS_Face& face) {
        const KernelFace* source = findSource_(face);
        if (!source) return 1;
        const bool isReversed = face.Orientation() == TopAbs_REVERSED;
        if (const auto plane = Handle(Geom_Plane)::DownCast(BRep_Tool::Surface(face)); !plane.IsNull()) {
            const gp_Ax3& axes = plane->Position();
            const XYZ x = fromKernel(axes.XDirection()),
                      normal = fromKernel(axes.Direction()) * (isReversed ? -1. : 1.);
            builder_.beginFaceLike(*source->source, Plane(x, vecCross(normal, x), normal, fromKernel(axes.Location())));
        } else {
            builder_.beginFaceLike(*source->source, isReversed != source->hasOppositeNormal);
        }
        const TopoDS_Wire outer = BRepTools::OuterWire(face);
        for (TopExp_Explorer wires(face, TopAbs_WIRE); wires.More(); wires.Next())
            if (wires.Current().IsSame(outer)) readWire(TopoDS::Wire(wires.Current()), true);
        for (TopExp_Explorer wires(face, TopAbs_WIRE); wires.More(); wires.Next())
            if (!wires.Current().IsSame(outer)) readWire(TopoDS::Wire(wires.Current()), false);
        return 0;
    }

    // Returns false for edges of zero length, which lie at poles, and for edges inside a face, where something touches
    // it from outside.
    static bool isBoundaryEdge(const TopoDS_Shape& edge) {
        return !BRep_Tool::Degenerated(TopoDS::Edge(edge)) &&
               (edge.Orientation() == TopAbs_FORWARD || edge.Orientation() == TopAbs_REVERSED);
    }

    void readWire(const TopoDS_Wire& wire, bool isOuter) {
        std::vector<TopoDS_Edge> remaining;
        for (TopExp_Explorer edges(wire, TopAbs_EDGE); edges.More(); edges.Next())
            if (isBoundaryEdge(edges.Current())) remaining.push_back(TopoDS::Edge(edges.Current()));
        if (remaining.empty()) return;
        // The kernel lists a wire's edges in any order.
        std::vector<EdgeUse> uses;
        for (std::size_t at = 0; at < remaining.size();) {
            const TopoDS_Edge edge = remaining[at];
            remaining.erase(remaining.begin() + static_cast<std::ptrdiff_t>(at));
            uses.push_back({edgeNumbers_[edges_.FindIndex(edge) - 1], edge.Orientation() == TopAbs_REVERSED});
            const TopoDS_Vertex end = TopExp::LastVertex(edge, true);
            for (at = 0; at < remaining.size() && !TopExp::FirstVertex(remaining[at], true).IsSame(end);) ++at;
        }
        builder_.addLoop(uses, isOuter);
    }

    const TopoDS_Shape& shape_;
    const SourceFinder& findSource_;
    GeometryBuilder builder_;
    TopTools_IndexedMapOfShape vertices_, edges_, faces_;
    std::vector<int> edgeNumbers_;    // for each of edges_: its number in builder_
};

}    // namespace

Err readKernelShape(const TopoDS_Shape& shape, const SourceFinder& findSource, Geometry& solid) {
    Geometry result;
    if (Err err = KernelReader(shape, findSource, result).run()) return err;
    solid = result;
    return 0;
}
