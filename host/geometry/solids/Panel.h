// A vertical panel with rectangular openings, and ends that may be oblique in plan: nearly every wall. Its solid is
// made directly, which is much faster than subtracting each opening.
//
//   Panel panel(frame, ends, bottom, top, wallId);
//   if (!panel.cut({3, 0}, {6, 7}, doorId)) subtractLater(doorId);    // by a general boolean
//   panel.make(solid);
#pragma once

#include <array>

#include "host/geometry/solids/Geometry.h"

// A corner of the panel's elevation, seen from its right side, and the edge from there to the next corner.
struct PanelCorner {
    UV position;      // along the panel, and up
    FaceHist hist;    // of the face at this edge, between the panel's sides
    int end = -1;     // 0 or 1 for an edge along that end of the panel
};
using PanelLoop = std::vector<PanelCorner>;    // the panel lies to the left of its edges
using PanelPiece = std::vector<PanelLoop>;     // the outer loop and its holes

// A rectangle in a panel's elevation.
struct PanelRect {
    UV low, high;
    int madeBy = -1;
};

class Panel {
public:
    // FaceHist::kind of the faces at the ends; FaceHist::tag is the number of the end. The left side has the kind
    // Start, and the right side the kind End.
    static constexpr int kEndFace = 20;

    // The points of an end in plan, from the left side to the right one: u is the distance along the panel, and v the
    // distance to the left of its middle.
    using End = std::vector<UV>;

    // The frame's x axis runs along the panel and its y axis up; its normal points to the right.
    Panel(const Plane& frame, std::array<End, 2> ends, double bottom, double top, int madeByElement);

    // Adds a piece. The panel then consists of such pieces, instead of a rectangle.
    void addPiece(PanelPiece piece) { pieces_.push_back(std::move(piece)); }

    // Cuts a rectangle, given by two corners. Returns false, and cuts nothing, if that needs a general boolean, for
    // example in a panel that isn't rectangular.
    bool cut(UV a, UV b, int madeByElement);

    // Adds what the cuts have left of the panel to the solid.
    void make(Geometry& solid) const;

private:
    const Plane frame_;
    const std::array<End, 2> ends_;
    PanelRect whole_;                 // the rectangle that both sides of the panel cover
    std::vector<PanelRect> cuts_;     // trimmed to `whole_`
    std::vector<double> lines_[2];    // positions of the cuts' sides, along the panel and up, in ascending order
    std::vector<PanelPiece> pieces_;
};

// Returns what the cuts leave of a rectangle.
std::vector<PanelPiece> cutRectangles(const PanelRect& whole, std::span<const PanelRect> cuts);
