// The type of a stair depends on the shape of its runs and, if they are straight, on the turns between them. Between
// two runs there is either a landing or a bend with winders. Winders belong to no run, so the riser numbers have a gap
// there.
#include "module/export/products/StairTypes.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <optional>
#include <span>

#include "host/elements/circulation/Stairs.h"

namespace {

enum StairType {
    StraightRun = 1,
    TwoStraightRun,
    QuarterWinding,
    QuarterTurn,
    HalfWinding,
    HalfTurn,
    TwoQuarterWinding,
    TwoQuarterTurn,
    ThreeQuarterWinding,
    ThreeQuarterTurn,
    Spiral,
    DoubleReturn,
    CurvedRun,
    TwoCurvedRun,
    UserDefined,
    NotDefined
};

using Runs = std::span<const StairsRun>;

class RunReader {
public:
    explicit RunReader(const Stairs_Legacy& stairs) : document_(*stairs.getDocument()) {}

    // Returns null if the run has no walking line.
    const GCurve* getCurve(const StairsRun& run) const {
        const auto* element = document_.getElementAs<CurveElem>(run.walkingLineId);
        return element ? element->getCurve() : nullptr;
    }
    // Returns true for a run without a walking line, whatever the type. Such a run counts as straight.
    bool mayBeOfType(const StairsRun& run, CurveType type) const {
        const GCurve* curve = getCurve(run);
        return !curve || curve->curveType() == type;
    }
    bool isStraight(const StairsRun& run) const { return mayBeOfType(run, CurveType::Line); }

    std::optional<int> getRiserNumber(ElementId riser) const {
        const StairsCurveData* data = asStairsCurveData(document_.getElement(riser));
        return data ? std::optional(data->riserNumber) : std::nullopt;
    }

private:
    const ADocument& document_;
};

// A turn by a multiple of 90 degrees. getRunTurn returns nothing for other angles.
struct Turn {
    int quarters;
    bool startsStraightAhead;    // the second run starts on the extension of the first one
};
std::optional<Turn> getRunTurn(const GCurve* from, const GCurve* to) {
    if (!from || !to) return {};
    const CurvePoint a = from->evaluate(0, true), b = to->evaluate(0, true);
    const double quarters = vecAngle(a.tangent, b.tangent) / (kPi / 2);
    if (!almostEqual(quarters, std::round(quarters))) return {};
    XYZ toNextRun = b.point - a.point;
    const bool startsStraightAhead = vecUnit(toNextRun) == 0 && almostEqual(vecDot(toNextRun, a.tangent), 1);
    return Turn{static_cast<int>(std::round(quarters)), startsStraightAhead};
}

// Returns true if there are winders between all runs.
bool isWindingStair(const RunReader& reader, Runs runs) {
    std::optional<int> previousRiser;
    for (const StairsRun& run : runs) {
        if (run.riserIds.empty()) return false;
        const auto firstRiser = reader.getRiserNumber(run.riserIds.front()),
                   lastRiser = reader.getRiserNumber(run.riserIds.back());
        if (!lastRiser) return false;
        if (&run != &runs.front() && (!firstRiser || *lastRiser <= *firstRiser || *firstRiser == *previousRiser + 1))
            return false;
        previousRiser = lastRiser;
    }
    return true;
}

StairType getTypeFromTurns(const RunReader& reader, Runs runs) {
    std::optional<Turn> turn;
    for (std::size_t i = 1; i < runs.size(); ++i) {
        const auto next = getRunTurn(reader.getCurve(runs[i - 1]), reader.getCurve(runs[i]));
        if (!next || (turn && turn->quarters != next->quarters)) return NotDefined;
        turn = next;
    }
    if (turn->quarters == 0) return runs.size() == 2 && turn->startsStraightAhead ? TwoStraightRun : NotDefined;

    // clang-format off
    static constexpr struct { std::size_t runs; int quarters; StairType winding, withLandings; } kShapes[] = {
        {2, 1, QuarterWinding,      QuarterTurn},
        {2, 2, HalfWinding,         HalfTurn},
        {3, 1, TwoQuarterWinding,   TwoQuarterTurn},
        {4, 1, ThreeQuarterWinding, ThreeQuarterTurn},
    };
    // clang-format on
    for (const auto& shape : kShapes) {
        if (shape.runs == runs.size() && shape.quarters == turn->quarters)
            return isWindingStair(reader, runs) ? shape.winding : shape.withLandings;
    }
    return NotDefined;
}

StairType getType(const RunReader& reader, Runs runs) {
    if (runs.empty()) return NotDefined;
    const auto numStraight = std::ranges::count_if(runs, [&](const StairsRun& run) { return reader.isStraight(run); });
    if (runs.size() == 1) {
        if (numStraight) return StraightRun;
        return reader.mayBeOfType(runs[0], CurveType::Arc) ? Spiral : CurvedRun;
    }
    if (numStraight == std::ssize(runs)) return getTypeFromTurns(reader, runs);
    return runs.size() == 2 && numStraight == 0 ? TwoCurvedRun : NotDefined;
}

}    // namespace

int getStairTypeFromRuns(const Element* element) {
    const auto* stairs = dynamic_cast<const Stairs_Legacy*>(element);
    return stairs && stairs->getDocument() ? getType(RunReader(*stairs), stairs->get().runs) : NotDefined;
}

int getRampTypeFromRuns(const Element* ramp) {
    switch (getStairTypeFromRuns(ramp)) {
        case StraightRun: return 1;
        case TwoStraightRun: return 2;
        case QuarterTurn: return 3;
        case TwoQuarterTurn: return 4;
        case HalfTurn: return 5;
        case Spiral: return 6;
        default: return 8;
    }
}
