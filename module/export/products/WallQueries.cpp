#include "ExporterIFCUtils.h"
#include "host/elements/components/FamilyInstance.h"
#include "host/elements/shells/VWall.h"
#include "host/geometry/solids/PrismReader.h"
#include "module/export/products/Elevations.h"
#include "module/toolkit/PublicCall.h"

bool ExporterIFCUtils::isWallJoinedToTop(const VWall* wall) {
    requireArgument(wall, "wall");
    return !wall->getAttachedIds(true).empty();
}

double ExporterIFCUtils::getWallBaseOffset(const VWall* wall) {
    requireArgument(wall, "wall");
    return wall->getOffset(true);
}

XYZ ExporterIFCUtils::getWallHeightDirection(const VWall* wall) {
    requireArgument(wall, "wall");
    return wall->getZVec();
}

bool ExporterIFCUtils::hasElevationProfile(const VWall* wall) {
    requireArgument(wall, "pVWall");
    return wall->hasElevationSketch();
}

IFCLoopsReturn ExporterIFCUtils::getElevationProfile(const VWall* wall) {
    requireArgument(wall, "pVWall");
    if (!hasElevationProfile(wall))
        throw ArgumentException(FunctionId::here(), "pVWall", "The wall does not have an elevation profile.");
    const std::unique_ptr<ExtrusionHelper> profile = wall->getExtrusionHelper();
    return profile ? std::move(profile->profileLoops) : std::vector<CurveLoop>();
}

OwnerReturn<GCurve> ExporterIFCUtils::getWallTrimmedCurve(const VWall* wall) {
    requireArgument(wall, "pVWall");
    return wall->getTrimmedCurve();
}

bool ExporterIFCUtils::isWallBaseRectangular(const VWall* wall, const GCurve* curve) {
    requireArgument(wall, "wall");
    requireArgument(curve, "curve");
    for (const int end : {0, 1}) {
        const XYZ wallDirection = curve->evaluate(end, true).tangent;
        for (const Face* face : wall->getJoinedEndFaces(end))
            if (!face->isPlanar() || !vecsAreParallel(face->getOutwardNormal(), wallDirection)) return false;
    }
    return true;
}

std::vector<CurveLoop> ExporterIFCUtils::getLoopsFromTopBottomFace(const VWall* wall) {
    requireArgument(wall, "wall");
    CurveLoop footprint = wall->getFootprint();
    return footprint.isEmpty() ? std::vector<CurveLoop>() : std::vector<CurveLoop>{std::move(footprint)};
}

// --- the body --------------------------------------------------------------------------------------------------------

// Returns whether the voids that cut a component's first solid have flat sides without holes.
static bool hasFlatVoids(const Element& component) {
    const GeomStepList steps = component.getGeomSteps();
    const std::span<const GeomStep> bodySteps = steps.getGList(GStepType::Body);
    const Element* const solid =
        bodySteps.empty() ? nullptr : component.getDocument()->getElement(bodySteps[0].elementId);
    return !solid || std::ranges::all_of(steps.getGList(GStepType::Cuts), [solid](const GeomStep& cut) {
        return std::ranges::all_of(getFacesOfStep(*solid, cut),
                                   [](const Face* face) { return face->isPlanar() && face->numLoops() == 1; });
    });
}

bool ExporterIFCUtils::canExportWallGeometryAsExtrusion(const Element* element) {
    requireArgument(element, "element");
    const auto* const wall = dynamic_cast<const VWall*>(element);
    // Floors and roofs count as extrusions, because cuts in them become openings.
    if (!wall) return dynamic_cast<const HostObj*>(element) || hasFlatVoids(*element);
    ElevationParts elevation;
    return !wall->getFootprint().isEmpty() && readElevation(*wall, elevation) == 0;
}

bool ExporterIFCUtils::isWallCompletelyClipped(const VWall* wall, const IFCRange* heights) {
    requireArgument(wall, "pVWall");
    BBox box;
    const Geometry* const body = wall->getGeometry();
    if (!body || body->computeBBoxes(box)) return true;
    return heights &&
           (box.min.z > heights->getEnd() - kVertexTolerance || box.max.z < heights->getStart() + kVertexTolerance);
}

// --- connected elements ----------------------------------------------------------------------------------------------

std::vector<IFCConnectedWallData> ExporterIFCUtils::getConnectedWalls(const VWall* wall,
                                                                      IFCConnectedWallDataLocation::Enum location) {
    requireArgument(wall, "pWallElem");
    using Location = IFCConnectedWallDataLocation;
    std::vector<IFCConnectedWallData> connected;
    for (const auto& [id, end] : wall->getWallsAtControlJoin(location == Location::AtStart ? 0 : 1)) {
        const Location::Enum joinedAt = end == 0 ? Location::AtStart : end == 1 ? Location::AtEnd : Location::AtPath;
        connected.push_back({id, joinedAt});
    }
    return connected;
}

std::vector<FamilyInstance*> ExporterIFCUtils::getAttachedColumns(const VWall* wall) {
    requireArgument(wall, "pWallElem");
    return {};
}

OwnerReturn<GRep> ExporterIFCUtils::getGeometryFromInplaceWall(const FamilyInstance* instance) {
    requireArgument(instance, "pFamInstWallElem");
    OwnerReturn<GRep> uncut = instance->drawWithoutOwnOpenings();
    int numExtrusions = 0, numOtherNodes = 0;
    if (uncut)
        forEachNode(*uncut, [&](const GNode& node, const Trf&) {
            const auto* const solid = dynamic_cast<const Geometry*>(&node);
            PrismReader prism;
            ++(solid && prism.read(*solid) == 0 && prism.hasParallelEnds() ? numExtrusions : numOtherNodes);
        });
    return numExtrusions == 1 && numOtherNodes == 0 ? std::move(uncut) : nullptr;
}
