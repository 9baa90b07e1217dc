// Adds points, edges and faces to a geometry. Internal to host/geometry.
//
//   GeometryBuilder builder(solid);
//   int a = builder.addPoint(p), b = builder.addPoint(q);
//   int edge = builder.addEdge(a, b);
//   builder.beginFace(plane, hist);
//   builder.addLoop(uses, true);
//   builder.finish(volume);
//
// Each edge can be used once in its own direction and once against it.
#pragma once

#include "host/geometry/solids/Geometry.h"

class GeometryBuilder {
public:
    explicit GeometryBuilder(Geometry& geometry) : geometry_(geometry) {}

    void reserve(std::size_t points, std::size_t edges, std::size_t faces, std::size_t loops);
    int addPoint(const XYZ& point) {
        geometry_.points_.push_back(point);
        return static_cast<int>(geometry_.points_.size()) - 1;
    }
    const XYZ& getPoint(int number) const { return geometry_.points_[number]; }
    int addEdge(int start, int end);
    // Adds an edge along a curve. The triangles on both sides get corners at `innerPoints` or, without them, at the
    // points of the curve's tessellation.
    int addEdge(int start, int end, std::shared_ptr<const GCurve> curve);
    int addEdge(int start, int end, std::shared_ptr<const GCurve> curve, std::vector<XYZ> innerPoints);

    // Reserves the id of a face that is begun later.
    int reserveId() { return geometry_.nextId_++; }
    // Begins a face; loops added next belong to it. The normal points out of the solid, unless the face is reversed.
    Face& beginFace(const Plane& plane, const FaceHist& hist);
    Face& beginFace(std::shared_ptr<const Surface> surface, bool isReversed, const FaceHist& hist);
    // Begins a face with the history and appearance of another one, and with its surface unless a plane is given.
    Face& beginFaceLike(const Face& source);
    Face& beginFaceLike(const Face& source, const Plane& plane);
    Face& beginFaceLike(const Face& source, bool isReversed);
    // Copies the history and appearance of another face to the one that was begun last.
    void applyHistoryAndAppearance(const Face& source) { copyHistoryAndAppearance(source, geometry_.faces_.back()); }
    // Adds a loop to the face that was begun last.
    void addLoop(std::span<const EdgeUse> uses, bool isOuter);
    // A hole in an existing face.
    struct Hole {
        std::size_t face;
        std::vector<EdgeUse> uses;
    };
    void addHoles(std::vector<Hole> holes);

    // Completes the geometry. Must be called after the last face was added. `addedVolume` is the exact volume that the
    // new faces enclose. If it is -1, the volume is calculated from the triangles.
    void finish(double addedVolume = -1);

    static void setVolume(Geometry& geometry, double volume) { geometry.volume_ = volume; }
    // Returns -1 if the volume isn't known yet. Geometry::getVolume would calculate it.
    static double getKnownVolume(const Geometry& geometry) { return geometry.volume_; }
    // The appearance includes the material, styles and filling.
    static void copyHistoryAndAppearance(const Face& source, Face& face);
    static void setHist(Face& face, const FaceHist& hist) { face.hist_ = hist; }
    // Copies the faces selected by `isKept`, with their ids. In the copy, edges that they shared with omitted faces
    // have a face on one side only.
    static std::unique_ptr<Geometry> copyFaces(const Geometry& geometry, const std::vector<bool>& isKept);

    class Serializer;    // converts a geometry to bytes and back; see host/geometry/kernel/SolidMessage.cpp

private:
    Geometry& geometry_;
    std::size_t firstNewFace_ = geometry_.faces_.size();
};
