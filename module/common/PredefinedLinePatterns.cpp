#include "module/common/PredefinedLinePatterns.h"

#include <algorithm>
#include <array>

#include "host/document/model/Units.h"

// The lengths of dashes and gaps in turn, in millimetres.
// clang-format off
constexpr struct { const char* name; std::array<double, 6> lengths; } kPatterns[] = {
    {"chain",             {7, 1, 1, 1}},
    {"chain double dash", {7, 1, 1, 1, 1, 1}},
    {"dashed",            {4, 1}},
    {"dotted",            {1, 1}},
};
// clang-format on

std::vector<LineSeg> getPredefinedPatternSegments(const AString& name) {
    std::vector<LineSeg> segments;
    const auto* const pattern =
        std::ranges::find_if(kPatterns, [&](const auto& row) { return name.compareNoCase(row.name) == 0; });
    if (pattern == std::end(kPatterns)) return segments;
    for (const double length : pattern->lengths) {
        const LineSeg::Kind kind = segments.size() % 2 == 0 ? LineSeg::Dash : LineSeg::Space;
        if (length > 0) segments.push_back({kind, length / 1000 * kFeetPerMetre});
    }
    return segments;
}
