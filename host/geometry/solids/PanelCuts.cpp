// Subtracts rectangles from a rectangle. Each cell of a grid through all of their sides is either cut or kept, so the
// boundary of the rest runs along the grid's lines. Cells that only touch at a corner aren't connected.
#include <algorithm>

#include "host/geometry/solids/Panel.h"

namespace {

constexpr int kSolid = -1, kOutside = -2;    // states of cells that no cut removed

// A step from a grid point to the next one. Directions are 0 along, 1 up, 2 back and 3 down.
struct Step {
    int i, j, direction;
};

class GridCutter {
public:
    GridCutter(const PanelRect& whole, std::span<const PanelRect> cuts) : whole_(whole), cuts_(cuts) {
        positionsAlong_ = {whole.low.u, whole.high.u};
        positionsUp_ = {whole.low.v, whole.high.v};
        for (const PanelRect& cut : cuts) {
            positionsAlong_.insert(positionsAlong_.end(), {cut.low.u, cut.high.u});
            positionsUp_.insert(positionsUp_.end(), {cut.low.v, cut.high.v});
        }
        for (std::vector<double>* lines : {&positionsAlong_, &positionsUp_}) {
            std::sort(lines->begin(), lines->end());
            // Lines closer than kVertexTolerance are merged.
            lines->erase(
                std::unique(lines->begin(), lines->end(), [](double a, double b) { return b - a <= kVertexTolerance; }),
                lines->end());
        }
    }

    std::vector<PanelPiece> run() {
        applyCuts();
        std::vector<PanelPiece> pieces(numberPieces());
        // Edges are visited from bottom to top. So the first new edge of a piece belongs to its outer loop, and the
        // others to its holes.
        hasTracedLowerSide_.assign(numCells(), false);
        for (int j = 0; j < rows(); ++j)
            for (int i = 0; i < columns(); ++i)
                if (const Step step{i, j, 0}; isBoundary(step) && !hasTracedLowerSide_[cellIndex(i, j)])
                    pieces[pieceOf_[cellIndex(i, j)]].push_back(traceBoundary(step));
        return pieces;
    }

private:
    int columns() const { return static_cast<int>(positionsAlong_.size()) - 1; }
    int rows() const { return static_cast<int>(positionsUp_.size()) - 1; }
    std::size_t numCells() const { return static_cast<std::size_t>(columns()) * rows(); }
    std::size_t cellIndex(int i, int j) const { return static_cast<std::size_t>(j) * columns() + i; }

    static int findNearest(const std::vector<double>& lines, double position) {
        const auto above = std::lower_bound(lines.begin(), lines.end(), position);
        if (above == lines.begin()) return 0;
        const auto below = above - 1;
        return static_cast<int>((above == lines.end() || position - *below < *above - position ? below : above) -
                                lines.begin());
    }

    void applyCuts() {
        state_.assign(numCells(), kSolid);
        for (std::size_t c = 0; c < cuts_.size(); ++c) {
            const int left = findNearest(positionsAlong_, cuts_[c].low.u),
                      right = findNearest(positionsAlong_, cuts_[c].high.u);
            const int bottom = findNearest(positionsUp_, cuts_[c].low.v),
                      top = findNearest(positionsUp_, cuts_[c].high.v);
            for (int j = bottom; j < top; ++j)
                for (int i = left; i < right; ++i)
                    if (int& state = state_[cellIndex(i, j)]; state == kSolid) state = static_cast<int>(c);
        }
    }

    // Numbers the pieces, which consist of adjacent cells, and returns how many there are.
    int numberPieces() {
        int count = 0;
        pieceOf_.assign(numCells(), -1);
        std::vector<std::pair<int, int>> toVisit;
        for (int j = 0; j < rows(); ++j)
            for (int i = 0; i < columns(); ++i) {
                const auto visit = [&](int x, int y) {
                    if (stateAt(x, y) != kSolid || pieceOf_[cellIndex(x, y)] >= 0) return false;
                    pieceOf_[cellIndex(x, y)] = count;
                    toVisit.emplace_back(x, y);
                    return true;
                };
                if (!visit(i, j)) continue;
                while (!toVisit.empty()) {
                    const auto [x, y] = toVisit.back();
                    toVisit.pop_back();
                    visit(x + 1, y), visit(x - 1, y), visit(x, y + 1), visit(x, y - 1);
                }
                ++count;
            }
        return count;
    }

    // Returns kSolid, kOutside, or the index of the cut that removed the cell.
    int stateAt(int i, int j) const {
        return i < 0 || j < 0 || i >= columns() || j >= rows() ? kOutside : state_[cellIndex(i, j)];
    }
    int stateOnLeft(const Step& s) const {
        return stateAt(s.direction == 1 || s.direction == 2 ? s.i - 1 : s.i, s.direction >= 2 ? s.j - 1 : s.j);
    }
    int stateOnRight(const Step& s) const {
        return stateAt(s.direction >= 2 ? s.i - 1 : s.i, s.direction == 0 || s.direction == 3 ? s.j - 1 : s.j);
    }
    bool isBoundary(const Step& step) const { return stateOnLeft(step) == kSolid && stateOnRight(step) != kSolid; }

    // Follows the boundary from a step until it returns there.
    PanelLoop traceBoundary(Step step) {
        PanelLoop loop;
        int previousDirection = -1;
        do {
            if (step.direction == 0) hasTracedLowerSide_[cellIndex(step.i, step.j)] = true;
            if (step.direction != previousDirection) loop.push_back(cornerAt(step));
            previousDirection = step.direction;
            constexpr int kAlong[] = {1, 0, -1, 0}, kUp[] = {0, 1, 0, -1};
            const int i = step.i + kAlong[previousDirection], j = step.j + kUp[previousDirection];
            // Turns left if possible, and right only as a last resort, to stay with the same cell if two touch at a
            // corner.
            for (int turn : {1, 0, 3})
                if (step = {i, j, (previousDirection + turn) % 4}; isBoundary(step)) break;
        } while (step.direction != 0 || !hasTracedLowerSide_[cellIndex(step.i, step.j)]);
        return loop;
    }

    PanelCorner cornerAt(const Step& step) const {
        PanelCorner corner{{positionsAlong_[step.i], positionsUp_[step.j]},
                           {FaceHist::Side, whole_.madeBy, step.direction}};
        if (const int cut = stateOnRight(step); cut != kOutside) corner.hist.madeBy = cuts_[cut].madeBy;
        else if (step.direction == 1 || step.direction == 3) {
            corner.end = step.direction == 1;
            corner.hist = {Panel::kEndFace, whole_.madeBy, corner.end};
        }
        return corner;
    }

    const PanelRect& whole_;
    const std::span<const PanelRect> cuts_;
    std::vector<double> positionsAlong_, positionsUp_;    // of the grid's lines, in ascending order
    std::vector<int> state_;                              // by cell: kSolid, or the index of the cut that removed it
    std::vector<int> pieceOf_;                            // by cell: the number of its piece
    std::vector<bool> hasTracedLowerSide_;                // by cell
};

}    // namespace

std::vector<PanelPiece> cutRectangles(const PanelRect& whole, std::span<const PanelRect> cuts) {
    return GridCutter(whole, cuts).run();
}
