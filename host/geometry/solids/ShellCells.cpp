// Finds the cells into which faces divide space, including the outside. If two faces are neighbours around an edge, the
// sides that face each other belong to the same cell.
#include "host/geometry/solids/ShellCells.h"

#include <algorithm>
#include <map>

#include "host/geometry/polygons/DisjointSets.h"

using Ring = ShellFace::Ring;

namespace {

enum FaceSide { kFront, kBack };    // the normal points to the front

void reverseFace(ShellFace& face) {
    face.normal = -face.normal;
    for (Ring& ring : face.rings) std::ranges::reverse(ring);
}

class CellFinder {
public:
    CellFinder(std::span<const ShellFace> faces, const PointPool& points) : points_(points) {
        std::map<std::vector<Ring>, std::size_t> faceNumbers;
        for (const ShellFace& face : faces) {
            if (const auto twin = faceNumbers.find(getComparableRings(face, true)); twin != faceNumbers.end()) {
                areaWeights_[twin->second] = 0;
            } else if (faceNumbers.emplace(getComparableRings(face), faces_.size()).second) {
                faces_.push_back(face);
                areaWeights_.push_back(1);
            }
        }
        for (std::size_t f = 0; f < faces_.size(); ++f)
            for (const Ring& ring : faces_[f].rings) addSides(ring, static_cast<std::int32_t>(f), sides_);
        sortByEdge(sides_);
        cells_ = DisjointSets(2 * faces_.size());
    }

    // Adds the faces of each solid cell to `solidFaces`. Fails if some face has the same cell on both sides.
    Err run(std::vector<ShellFace>& solidFaces) {
        forEachEdge(sides_, [&](std::span<const EdgeSide> edge) { joinAround(edge); });
        measureCells();
        for (std::size_t f = 0; f < faces_.size(); ++f)
            if (getCellNumber(f, kFront) == getCellNumber(f, kBack)) return 1;
        for (std::size_t f = 0; f < faces_.size(); ++f)
            for (const FaceSide side : {kBack, kFront}) {
                if (!isSolid(getCellNumber(f, side))) continue;
                solidFaces.push_back(faces_[f]);
                if (side == kFront) reverseFace(solidFaces.back());
            }
        return 0;
    }

private:
    // A region enclosed by faces, or the outside.
    struct Cell {
        double volume = 0;        // times six; negative for the outside
        double inwardArea = 0;    // twice the area of the faces that point into it, minus that of the others
        bool isOutside() const { return volume < 0; }
        bool touchesOutside = false;    // one of its faces has the outside on the other side
    };

    int getCellNumber(std::size_t face, FaceSide side) { return cells_.find(static_cast<int>(2 * face + side)); }

    // Goes around the edge, and joins the facing sides of each face and the next one, because they bound the same cell.
    void joinAround(std::span<const EdgeSide> edge) {
        const XYZ along = vecNormalized(points_[edge[0].high] - points_[edge[0].low]);
        const auto getDirectionIntoFace = [&](const EdgeSide& side) {
            return vecCross(faces_[side.face].normal, side.isReversed ? -along : along);
        };
        std::vector<std::pair<double, const EdgeSide*>> byAngle;
        for (const EdgeSide& side : edge)
            byAngle.emplace_back(
                &side == edge.data() ? 0 : vecAngle(getDirectionIntoFace(edge[0]), getDirectionIntoFace(side), along),
                &side);
        std::ranges::sort(byAngle);
        for (std::size_t i = 0; i < byAngle.size(); ++i) {
            const EdgeSide &one = *byAngle[i].second, &next = *byAngle[(i + 1) % byAngle.size()].second;
            cells_.join(2 * one.face + (one.isReversed ? kBack : kFront),
                        2 * next.face + (next.isReversed ? kFront : kBack));
        }
    }

    void measureCells() {
        const XYZ& origin = points_[faces_[0].rings[0][0]];
        for (std::size_t f = 0; f < faces_.size(); ++f) {
            XYZ twiceArea;
            for (const Ring& ring : faces_[f].rings) twiceArea += findTwiceArea(ring, points_);
            // Six times the volume between the origin and the face; negative if the front faces the origin.
            const double pyramidVolume = vecDot(points_[faces_[f].rings[0][0]] - origin, twiceArea);
            for (const FaceSide side : {kFront, kBack}) {
                Cell& cell = measuredCells_[getCellNumber(f, side)];
                cell.volume += side == kBack ? pyramidVolume : -pyramidVolume;
                cell.inwardArea += areaWeights_[f] * vecLength(twiceArea) * (side == kFront ? 1 : -1);
            }
        }
        for (const auto& [number, cell] : measuredCells_)
            if (cell.isOutside()) outsideInwardArea_ += cell.inwardArea;
        for (std::size_t f = 0; f < faces_.size(); ++f) {
            Cell &front = measuredCells_[getCellNumber(f, kFront)], &back = measuredCells_[getCellNumber(f, kBack)];
            front.touchesOutside = front.touchesOutside || back.isOutside();
            back.touchesOutside = back.touchesOutside || front.isOutside();
        }
    }

    // A cell without a face to the outside is a cavity if its faces point into it or, in a shell that is inside out,
    // away from it.
    bool isSolid(int cellNumber) const {
        const Cell& cell = measuredCells_.at(cellNumber);
        return !cell.isOutside() && (cell.touchesOutside || cell.inwardArea * outsideInwardArea_ <= 0);
    }

    const PointPool& points_;
    std::vector<ShellFace> faces_;    // without duplicates
    std::vector<int> areaWeights_;    // for inwardArea: 0 for a face that was given with both orientations, else 1
    std::vector<EdgeSide> sides_;
    DisjointSets cells_{0};                // each side of a face has the number 2 * face + FaceSide
    std::map<int, Cell> measuredCells_;    // by number in cells_
    double outsideInwardArea_ = 0;         // negative when the shell is inside out
};

}    // namespace

void separateCells(std::vector<ShellFace>& faces, const PointPool& points) {
    std::vector<ShellFace> solidFaces;
    if (CellFinder(faces, points).run(solidFaces) == 0) faces = std::move(solidFaces);
}
