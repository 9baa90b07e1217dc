// The connected pieces of a solid.
#include <algorithm>
#include <numeric>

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

struct Shell {
    double volume = 0;      // negative for the wall of a hollow
    XYZ somePoint;
    std::vector<Triangle> triangles;
};

}  // namespace

std::vector<std::unique_ptr<Geometry>> splitVolumes(const Geometry& solid) {
    std::vector<std::unique_ptr<Geometry>> pieces;
    int count = 0;
    const std::vector<int> shellOf = findShells(solid, count);
    if (count == 1) pieces.push_back(solid.copy());
    if (count <= 1) return pieces;

    const FacetedTopology& facets = solid.getFacets();
    std::vector<Shell> shells(count);
    for (std::size_t f = 0; f < shellOf.size(); ++f) {
        Shell& shell = shells[shellOf[f]];
        for (const Triangle& t : solid.faces()[f].getTriangles()) {
            const XYZ a = facets.points[t[0]], from = facets.points[0];
            shell.volume += vecDot(a - from, vecCross(facets.points[t[1]] - from, facets.points[t[2]] - from)) / 6;
            shell.somePoint = a;
            shell.triangles.push_back(t);
        }
    }
    // A hollow belongs to the smallest piece around it.
    std::vector<int> pieceOf(count);
    std::iota(pieceOf.begin(), pieceOf.end(), 0);
    for (int h = 0; h < count; ++h) {
        if (shells[h].volume >= 0) continue;
        for (int s = 0; s < count; ++s)
            if (shells[s].volume > 0 && isInside(shells[h].somePoint, shells[s].triangles, facets.points) &&
                (pieceOf[h] == h || shells[s].volume < shells[pieceOf[h]].volume)) pieceOf[h] = s;
    }
    for (int piece = 0; piece < count; ++piece) {
        if (pieceOf[piece] != piece) continue;
        std::vector<bool> isKept;
        for (int shell : shellOf) isKept.push_back(pieceOf[shell] == piece);
        pieces.push_back(GeometryBuilder::copyFaces(solid, isKept));
    }
    return pieces;
}
