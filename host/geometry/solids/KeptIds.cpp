// Keeps the ids of a solid's faces and edges when it is cut. A cut creates new objects for all of them, so they are
// recognised by their position.
#include <algorithm>

#include "host/geometry/solids/Geometry.h"

namespace {

// A face with the bounding box of its boundary.
struct FaceExtent {
    const Face* face;
    BBox box;

    explicit FaceExtent(const Face& face) : face(&face) {
        for (int l = 0; l < face.numLoops(); ++l)
            for (const XYZ& p : face.getLoop(l).getPoints()) box.add(p);
    }
    bool isPieceOf(const FaceExtent& whole) const {
        if (face->getHist() != whole.face->getHist() || face->isPlanar() != whole.face->isPlanar()) return false;
        if (face->isPlanar() &&
            distPointToPlane(face->getLoop(0).getStart(0), whole.face->getPlane()) > kVertexTolerance)
            return false;
        return whole.box.contains(box.min, kVertexTolerance) && whole.box.contains(box.max, kVertexTolerance);
    }
    double getSize() const { return vecDist(box.min, box.max); }
    // Orders new faces by what made them, so that a new opening doesn't change the ids of faces in earlier ones.
    auto getSortKey() const {
        return std::tuple(face->getHist().madeBy, face->getHist().tag, face->getHist().kind, box.min.x, box.min.y,
                          box.min.z);
    }
};

// An edge with its bounding box.
struct EdgeExtent {
    const Edge* edge;
    BBox box;

    explicit EdgeExtent(const Edge& edge) : edge(&edge) {
        for (const XYZ& p : edge.getEdgePntXyz()) box.add(p);
    }
    bool isPieceOf(const EdgeExtent& whole) const {
        if (!whole.box.contains(box.min, kVertexTolerance) || !whole.box.contains(box.max, kVertexTolerance))
            return false;
        const std::unique_ptr<GCurve> curve = whole.edge->convertToCrv();
        return std::ranges::all_of(edge->getEdgePntXyz(), [&](const XYZ& p) {
            double at = 0, distance = 0;
            return curve->closestPoint(p, at, &distance) == 0 && distance <= kVertexTolerance;
        });
    }
    double getSize() const { return edge->approxLength(); }
    auto getSortKey() const {
        const auto getFaceId = [this](int side) { return edge->getFace(side) ? edge->getFace(side)->getId() : -1; };
        return std::tuple(std::minmax<int>({getFaceId(0), getFaceId(1)}), box.min.x, box.min.y, box.min.z);
    }
};

// Returns the ids of the new parts. The largest piece of a former face or edge keeps its id. All others get new ids,
// from `nextId` on.
template <class Extent, class Part>
std::vector<int> chooseIds(std::span<const Part> newParts, std::span<const Part> oldParts, int& nextId) {
    const std::vector<Extent> pieces(newParts.begin(), newParts.end());
    std::vector<int> ids(newParts.size(), -1);
    std::size_t expectedIndex = 0;
    for (const Part& part : oldParts) {
        const Extent old(part);
        const auto isAvailable = [&](std::size_t i) {
            return i < pieces.size() && ids[i] < 0 && pieces[i].isPieceOf(old);
        };
        std::size_t largestPiece = newParts.size();
        // Most parts are unchanged, and in the same order.
        if (isAvailable(expectedIndex) && almostEqual(pieces[expectedIndex].getSize(), old.getSize())) {
            largestPiece = expectedIndex;
        } else {
            for (std::size_t i = 0; i < pieces.size(); ++i)
                if (isAvailable(i) &&
                    (largestPiece == newParts.size() || pieces[i].getSize() > pieces[largestPiece].getSize()))
                    largestPiece = i;
        }
        if (largestPiece == newParts.size()) continue;
        ids[largestPiece] = part.getId();
        expectedIndex = largestPiece + 1;
    }
    std::vector<std::size_t> addedParts;
    for (std::size_t i = 0; i < ids.size(); ++i)
        if (ids[i] < 0) addedParts.push_back(i);
    std::ranges::sort(addedParts, {}, [&](std::size_t i) { return pieces[i].getSortKey(); });
    for (const std::size_t i : addedParts) ids[i] = nextId++;
    return ids;
}

}    // namespace

void Geometry::keepIdsOf(const Geometry& uncut) {
    nextId_ = uncut.nextId_;
    const std::vector<int> faceIds = chooseIds<FaceExtent, Face>(faces(), uncut.faces(), nextId_);
    for (std::size_t i = 0; i < faces_.size(); ++i) faces_[i].setId(faceIds[i]);
    const std::vector<int> edgeIds = chooseIds<EdgeExtent, Edge>(edges(), uncut.edges(), nextId_);
    for (std::size_t i = 0; i < edges_.size(); ++i) edges_[i].id_ = edgeIds[i];
}
