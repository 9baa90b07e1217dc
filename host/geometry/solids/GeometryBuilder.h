// Fills a geometry's arrays. For host/geometry itself: prisms, loops and the solid kernel all make their faces here.
//
//   GeometryBuilder builder(solid);
//   int a = builder.addPoint(p), b = builder.addPoint(q);
//   int edge = builder.addEdge(a, b);
//   builder.beginFace(plane, hist);
//   builder.addLoop(uses, true);
//   builder.finish(volume);
//
// Each edge takes one use in its own direction and one against it.
#pragma once

#include "host/geometry/solids/Geometry.h"

class GeometryBuilder {
public:
    explicit GeometryBuilder(Geometry& geometry) : g_(geometry) {}

    void reserve(std::size_t points, std::size_t edges, std::size_t faces, std::size_t loops);
    int addPoint(const XYZ& point) {
        g_.points_.push_back(point);
        return static_cast<int>(g_.points_.size()) - 1;
    }
    const XYZ& getPoint(int number) const { return g_.points_[number]; }
    int addEdge(int start, int end);
    // The triangles on both sides have corners on the curve: where its own tessellation puts them, or between the ends.
    int addEdge(int start, int end, std::shared_ptr<const GCurve> curve);
    int addEdge(int start, int end, std::shared_ptr<const GCurve> curve, std::vector<XYZ> between);

    // For a face that is begun later, and keeps its id whatever comes in between.
    int takeId() { return g_.nextId_++; }
    // Loops that follow belong to this face. The normal points out of the solid, unless the face is reversed.
    Face& beginFace(const Plane& plane, const FaceHist& hist);
    Face& beginFace(std::shared_ptr<const Surface> surface, bool reversed, const FaceHist& hist);
    // With the surface, the history and the looks of another face.
    Face& beginFaceLike(const Face& source);
    Face& beginFaceLike(const Face& source, const Plane& plane);
    Face& beginFaceLike(const Face& source, bool reversed);
    void takeLooks(const Face& source) { copyLooks(source, g_.faces_.back()); }    // for the face that was begun last
    void addLoop(std::span<const EdgeUse> uses, bool isOuter);
    // To faces that are there already.
    struct Hole {
        std::size_t face;
        std::vector<EdgeUse> uses;
    };
    void addHoles(std::vector<Hole> holes);

    // Call it last. A volume that is known exactly is better than one from triangles; -1 leaves it to them.
    void finish(double addedVolume = -1);

    static void setVolume(Geometry& geometry, double volume) { geometry.volume_ = volume; }
    // -1 until somebody has asked for the volume.
    static double getKnownVolume(const Geometry& geometry) { return geometry.volume_; }
    static void copyLooks(const Face& source, Face& face);    // and the history
    static void setHist(Face& face, const FaceHist& hist) { face.hist_ = hist; }
    // The faces that `isKept` names by their place, with their ids. Edges to others become free.
    static std::unique_ptr<Geometry> copyFaces(const Geometry& geometry, const std::vector<bool>& isKept);

    class Message;    // all that a geometry holds, as bytes: host/geometry/kernel/SolidMessage.cpp

private:
    Geometry& g_;
    std::size_t firstNewFace_ = g_.faces_.size();
};
