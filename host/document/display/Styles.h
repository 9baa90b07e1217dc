// The appearance of lines, areas and bodies. A document stores these records in its StyleSettings.
// A packed colour has red in its lowest byte, then green, then blue. Lengths are in feet.
#pragma once

#include <cstdint>
#include <vector>

#include "host/base/AString.h"
#include "host/base/ElementId.h"

using PackedColor = std::uint32_t;
inline constexpr PackedColor kNoColor = 0x1000000;

constexpr PackedColor packColor(int red, int green, int blue) {
    return static_cast<PackedColor>(red | green << 8 | blue << 16);
}

inline constexpr ElementId kSolidLinePattern{-3000010};
// 1.5 points. If a file defines its own dashes, those up to this length are imported as dots.
inline constexpr double kDotLength = 1.5 / 72 / 12;

struct LineSeg {
    enum Kind { Dash = 0, Space = 1, Dot = 2 };
    Kind kind = Dash;
    double length = 0;    // 0 for a dot
    friend auto operator<=>(const LineSeg&, const LineSeg&) = default;
};

struct LinePattern {
    AString name;
    std::vector<LineSeg> segments;
};

// Parallel lines, dashed if `dashes` isn't empty.
struct FillGrid {
    double angle = 0;    // in radians
    double origin[2] = {0, 0};
    double deltas[2] = {0, 0};     // from one line to the next: along the lines, then across
    std::vector<double> dashes;    // alternating lengths of dashes (0 for a dot) and spaces
    friend auto operator<=>(const FillGrid&, const FillGrid&) = default;
};

enum class FillPatternTarget { Drafting = 0, Model = 1 };    // drafting patterns keep their size on paper

struct FillPattern {
    AString name;
    FillPatternTarget target = FillPatternTarget::Drafting;
    std::vector<FillGrid> grids;    // empty for a solid fill
    friend auto operator<=>(const FillPattern&, const FillPattern&) = default;
};

struct Material {
    AString name;
    PackedColor color = packColor(127, 127, 127);
    float transparency = 0;    // 0 to 1
    float smoothness = 64;     // 0 to 128
    int shininess = 64;        // the specular exponent: higher values give smaller highlights
    ElementId cutPatternId;
    PackedColor cutPatternColor = 0;
    friend auto operator<=>(const Material&, const Material&) = default;
};

// How the lines of a category are drawn, and the category's material.
struct GStyle {
    int pen = 1;
    PackedColor color = 0;
    ElementId linePatternId = kSolidLinePattern;
    ElementId materialId;
    friend auto operator<=>(const GStyle&, const GStyle&) = default;
};

enum class GStyleKind { Projection = 1, Cut = 2, Other = 3 };
