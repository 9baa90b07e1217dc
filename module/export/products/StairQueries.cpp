#include "ExporterIFC.h"
#include "ExporterIFCUtils.h"
#include "IFCTransaction.h"
#include "host/document/model/ADocument.h"
#include "module/export/products/StairParts.h"
#include "module/toolkit/PublicCall.h"

static IFCLegacyStairOrRamp::Geometries takeSolids(ElementShape& shape) {
    IFCLegacyStairOrRamp::Geometries geometries;
    for (std::unique_ptr<Geometry>& solid : shape.solids) geometries.push_back(std::move(solid));
    return geometries;
}

OwnerReturn<IFCLegacyStairOrRamp> ExporterIFCUtils::getLegacyStairOrRampComponents(ExporterIFC& exporterIFC,
                                                                                   const Element* element) {
    requireArgument(element, "element");
    const auto* const stairs = dynamic_cast<const Stairs_Legacy*>(element);
    if (!stairs) throw ArgumentException(FunctionId::here(), "element", "Not a valid stair or ramp element.");
    ExportSession& session = exporterIFC.getSession();
    StairParts parts;
    if (splitStairs(session, *stairs, parts)) return nullptr;

    auto components = std::make_unique<IFCLegacyStairOrRamp>();
    IFCTransaction transaction(session.getFileOwner());
    for (std::vector<StairPart>* const partsOfKind : {&parts.runs, &parts.landings}) {
        for (StairPart& part : *partsOfKind) {
            (part.index.isLanding ? components->landings : components->runs).push_back(takeSolids(part.shape));
            createStairFlightPlanRepresentations(session, *stairs, part.plan, components->footPrints.emplace_back(),
                                                 components->walkingLines.emplace_back());
        }
    }
    transaction.commit();
    for (ElementShape& stringer : parts.stringers) components->stringers.push_back(std::move(stringer.solids[0]));
    components->riserHeight = stairs->get().riserHeight;
    components->isRamp = stairs->isRamp();
    if (components->isRamp) return components;
    for (std::size_t i = 0; i < stairs->get().runs.size(); ++i) {
        const auto [risers, treads] = getLegacyStairsRunRiserTreadCounts(*stairs, static_cast<int>(i));
        components->risers.push_back(risers);
        components->treads.push_back(treads);
        components->treadLengths.push_back(stairs->get().runs[i].treadDepth);
    }
    return components;
}

// --- measures --------------------------------------------------------------------------------------------------------

static const GCurve* findCurve(const ADocument& document, ElementId id) {
    const auto* const curveElement = document.getElementAs<CurveElem>(id);
    return curveElement ? curveElement->getCurve() : nullptr;
}

static double getRadius(const GCurve* curve) {
    return curve && curve->curveType() == CurveType::Arc ? static_cast<const GArc*>(curve)->getRadius() : 0;
}

// Returns the distance between the two sides, or 0 unless both are arcs or both are lines.
static double getWidth(const ADocument& document, const StairsRun& run) {
    const GCurve *const a = findCurve(document, run.boundaryIds[0]), *const b = findCurve(document, run.boundaryIds[1]);
    if (!a || !b || a->curveType() != b->curveType()) return 0;
    if (a->curveType() == CurveType::Arc) return std::abs(getRadius(a) - getRadius(b));
    if (a->curveType() != CurveType::Line) return 0;
    return vecLength(vecCross(b->getEnd(0) - a->getEnd(0), a->evaluate(0, true).tangent));
}

IFCLegacyStairsProperties ExporterIFCUtils::getLegacyStairsProperties(const ExporterIFC& exporterIFC,
                                                                      const Element* element) {
    requireArgument(element, "pElement");
    IFCLegacyStairsProperties properties;
    const auto* const stairs = dynamic_cast<const Stairs_Legacy*>(element);
    if (!stairs) return properties;
    const double scale = exporterIFC.getLinearScale();
    const std::vector<StairsRun>& runs = stairs->get().runs;
    for (std::size_t i = 0; i < runs.size(); ++i) {
        const auto [risers, treads] = getLegacyStairsRunRiserTreadCounts(*stairs, static_cast<int>(i));
        properties.numRisers += risers;
        properties.numTreads += treads;
    }
    properties.riserHeight = stairs->get().riserHeight * scale;
    properties.treadLength = stairs->get().treadDepth * scale;
    if (const StairsAttributes* const type = stairs->getConstStairsAttributes())
        properties.nosingLength = type->get().nosingLength * scale;
    if (runs.empty()) return properties;
    const double width = getWidth(*stairs->getDocument(), runs[0]),
                 radius = getRadius(findCurve(*stairs->getDocument(), runs[0].walkingLineId));
    properties.width = width * scale;
    properties.innerTreadLength = properties.treadLength * (radius > width ? (radius - width) / radius : 1);
    return properties;
}
