// The connected pieces of a solid.
#include <algorithm>
#include <numeric>

#include "host/geometry/polygons/FacetShells.h"
#include "host/geometry/solids/GeometryBuilder.h"
#include "host/geometry/solids/Solids.h"

namespace {

// Faces that edges connect, directly or over others, are one shell. Hands out each face's shell.
std::vector<int> findShells(const Geometry& solid, int& count) {
    std::vector<int> leader(solid.faces().size());
    std::iota(leader.begin(), leader.end(), 0);
    const auto find = [&](int i) {
        while (leader[i] != i) i = leader[i] = leader[leader[i]];
        return i;
    };
    for (const Edge& edge : solid.edges()) {
        const Face *a = edge.getFace(0), *b = edge.getFace(1);
        if (a && b) leader[find(static_cast<int>(a - solid.faces().data()))] = find(static_cast<int>(b - solid.faces().data()));
    }
    std::vector<int> numbers(leader.size(), -1), shells;
    count = 0;
    for (std::size_t f = 0; f < leader.size(); ++f) {
        int& number = numbers[find(static_cast<int>(f))];
        if (number < 0) number = count++;
        shells.push_back(number);
    }
    return shells;
}

}  // namespace

std::vector<std::unique_ptr<Geometry>> splitVolumes(const Geometry& solid) {
    std::vector<std::unique_ptr<Geometry>> pieces;
    int count = 0;
    const std::vector<int> shellOf = findShells(solid, count);
    if (count == 1) pieces.push_back(solid.copy());
    if (count <= 1) return pieces;

    std::vector<FacetShell> shells(count);
    for (std::size_t f = 0; f < shellOf.size(); ++f) {
        const std::span<const Triangle> triangles = solid.faces()[f].getTriangles();
        shells[shellOf[f]].insert(shells[shellOf[f]].end(), triangles.begin(), triangles.end());
    }
    const std::vector<int> pieceOf = findOuterShells(shells, solid.getFacets().points);
    for (int piece = 0; piece < count; ++piece) {
        if (pieceOf[piece] != piece) continue;
        std::vector<bool> isKept;
        for (int shell : shellOf) isKept.push_back(pieceOf[shell] == piece);
        pieces.push_back(GeometryBuilder::copyFaces(solid, isKept));
    }
    return pieces;
}
