#include "module/import/openings/DoorSymbols.h"

namespace {

// FrontRight is a leaf that opens to the front, with its hinges on the right.
enum Part : unsigned {
    FrontLeft = 1,
    FrontRight = 2,
    BackLeft = 4,
    BackRight = 8,
    Turntable = 16,
};

// A point of the symbol, measured from the left side of the opening, in the middle of the wall. `along` and `front` are
// multiples of the opening's width. `wallWidths` is a multiple of the wall's thickness, and is added to `front`.
struct SymbolPoint {
    double along, front, wallWidths = 0;
};
struct SymbolLine {
    SymbolPoint from, to;
};

constexpr SymbolLine kMiddle[] = {{{0.5, 0, -0.5}, {0.5, 0, 0.5}}};
constexpr SymbolLine kSliding[] = {
    // an arrow to the left
    {{1. / 16, 0, 1}, {1. / 4, 0, 1}},
    {{1. / 16, 0, 1}, {1. / 8, 1. / 16, 1}},
    {{1. / 16, 0, 1}, {1. / 8, -1. / 16, 1}},
    // the door
    {{0, 0}, {1, 0}},
    // an arrow to the right
    {{15. / 16, 0, 1}, {3. / 4, 0, 1}},
    {{15. / 16, 0, 1}, {7. / 8, 1. / 16, 1}},
    {{15. / 16, 0, 1}, {7. / 8, -1. / 16, 1}},
};
constexpr SymbolLine kCross[] = {{{0, 0}, {1, 0}}, {{0.5, -0.5}, {0.5, 0.5}}};
constexpr SymbolLine kRolledUp[] = {{{0, 0}, {1, 0}}, {{1, 0}, {1, 1}}, {{1, 1}, {0, 1}},
                                    {{0, 1}, {0, 0}}, {{0, 1}, {1, 0}}, {{1, 1}, {0, 0}}};
constexpr SymbolLine kFoldedLeft[] = {{{0, 0}, {0.25, 0.25}}, {{0.25, 0.25}, {0.5, 0}}};
constexpr SymbolLine kFoldedRight[] = {{{0.5, 0}, {0.75, 0.25}}, {{0.75, 0.25}, {1, 0}}};

// clang-format off
const struct {
    const char* operation;
    unsigned parts;
    std::span<const SymbolLine> lines;
} kSymbols[] = {
    {"SINGLE_SWING_LEFT",                       FrontLeft,              {}},
    {"SINGLE_SWING_RIGHT",                      FrontRight,             {}},
    {"DOUBLE_SWING_LEFT",                       FrontLeft | BackLeft,   {}},
    {"DOUBLE_SWING_RIGHT",                      FrontRight | BackRight, {}},
    {"DOUBLE_DOOR_SINGLE_SWING",                FrontLeft | FrontRight, {}},
    {"DOUBLE_DOOR_DOUBLE_SWING",                FrontLeft | FrontRight | BackLeft | BackRight, {}},
    {"DOUBLE_DOOR_SINGLE_SWING_OPPOSITE_LEFT",  FrontLeft | BackRight,  kMiddle},
    {"DOUBLE_DOOR_SINGLE_SWING_OPPOSITE_RIGHT", BackLeft | FrontRight,  kMiddle},
    {"SLIDING_TO_LEFT",                         0,                      std::span(kSliding).first(4)},
    {"SLIDING_TO_RIGHT",                        0,                      std::span(kSliding).last(4)},
    {"DOUBLE_DOOR_SLIDING",                     0,                      kSliding},
    {"REVOLVING",                               Turntable,              kCross},
    {"ROLLINGUP",                               0,                      kRolledUp},
    {"FOLDING_TO_LEFT",                         0,                      kFoldedLeft},
    {"FOLDING_TO_RIGHT",                        0,                      kFoldedRight},
};
// clang-format on

class SymbolDrawer {
public:
    SymbolDrawer(std::span<const DoorPanel> panels, double width, double wallWidth)
        : panels_(panels), width_(width), wallWidth_(wallWidth) {}

    void drawLine(const SymbolLine& line) { addSymbolicLine(getPosition(line.from), getPosition(line.to)); }

    // Returns false, and draws nothing, if the file doesn't describe both leaves of a hinged double door.
    bool drawLeaves(unsigned parts) {
        const bool isDouble = (parts & (FrontLeft | BackLeft)) && (parts & (FrontRight | BackRight));
        if (isDouble && panels_.size() != 2) return false;
        for (const Part leaf : {FrontLeft, FrontRight, BackLeft, BackRight}) {
            if (!(parts & leaf)) continue;
            const bool isLeft = leaf & (FrontLeft | BackLeft), isFront = leaf & (FrontLeft | FrontRight);
            const DoorPanel panel = panels_.empty() ? DoorPanel() : panels_[isDouble && !isLeft];
            const XYZ alongWall(isLeft ? 1 : -1, 0, 0), outwards(0, isFront ? 1 : -1, 0);
            // A leaf that swings both ways has its thickness on one side only.
            const bool isThick = isFront || !(parts & (isLeft ? FrontLeft : FrontRight));
            drawLeaf(alongWall * (-width_ / 2) + outwards * (wallWidth_ / 2), alongWall, outwards,
                     isDouble ? panel.width * width_ : width_, isThick ? panel.depth : 0);
        }
        return true;
    }

    void drawTurntable() { curves_.push_back(std::make_unique<GArc>(XYZ(), width_ / 2, XYZ(1, 0, 0), XYZ(0, 1, 0))); }

    std::vector<std::unique_ptr<GCurve>> takeCurves() { return std::move(curves_); }

private:
    XYZ getPosition(const SymbolPoint& p) const {
        return {(p.along - 0.5) * width_, p.front * width_ + p.wallWidths * wallWidth_, 0};
    }
    void addSymbolicLine(const XYZ& from, const XYZ& to) { curves_.push_back(std::make_unique<GLine>(from, to)); }

    void drawLeaf(const XYZ& hinge, const XYZ& alongWall, const XYZ& outwards, double length, double thickness) {
        const XYZ tip = hinge + outwards * length, toOtherFace = alongWall * thickness;
        addSymbolicLine(hinge, tip);
        if (thickness > kVertexTolerance)
            addSymbolicLine(hinge + toOtherFace, tip + toOtherFace), addSymbolicLine(hinge, hinge + toOtherFace),
                addSymbolicLine(tip, tip + toOtherFace);
        curves_.push_back(std::make_unique<GArc>(hinge, length, alongWall, outwards, 0, kPi / 2));
    }

    const std::span<const DoorPanel> panels_;
    const double width_, wallWidth_;
    std::vector<std::unique_ptr<GCurve>> curves_;
};

}    // namespace

std::vector<std::unique_ptr<GCurve>> createDoorSymbolicLines(const AString& operationType,
                                                             std::span<const DoorPanel> panels, double width,
                                                             double wallWidth) {
    SymbolDrawer drawer(panels, width, wallWidth);
    for (const auto& symbol : kSymbols) {
        if (operationType.compareNoCase(symbol.operation) != 0 || !drawer.drawLeaves(symbol.parts)) continue;
        if (symbol.parts & Turntable) drawer.drawTurntable();
        for (const SymbolLine& line : symbol.lines) drawer.drawLine(line);
    }
    return drawer.takeCurves();
}
