#include "module/export/products/Openings.h"

#include "IFCExportBodyParams.h"
#include "IFCProductWrapper.h"
#include "host/base/Diagnostics.h"
#include "host/elements/components/FamilyInstance.h"
#include "host/elements/shells/Openings.h"
#include "host/elements/shells/VWall.h"
#include "module/common/ElementLabels.h"
#include "module/common/ElementParameters.h"
#include "module/common/ExportTypes.h"
#include "module/common/GlobalId.h"
#include "module/common/LocalPlacements.h"
#include "module/common/NamedAttributes.h"
#include "module/export/geometry/Bodies.h"
#include "module/export/geometry/ShapeRepresentations.h"
#include "module/export/products/Elevations.h"
#include "module/export/session/PlacementFrame.h"
#include "module/toolkit/EntityCache.h"

namespace {

// The hole as it will be written: an outline carried along, or a solid.
struct HoleBody {
    CurveLoop loop;
    double length = 0;
    std::vector<XYZ> corners;
};

HoleBody makeBody(const HostObj& host, const HostCut& hole) {
    HoleBody body;
    if (!hole.loop) {
        if (hole.solid) body.corners = hole.solid->getFacets().points;
        return body;
    }
    const HoleRange range = getHoleRange(host, hole);
    body.loop = *hole.loop;
    body.loop.move(hole.direction * range.from);
    body.length = range.to - range.from;
    body.corners = body.loop.tessellate();
    for (std::size_t i = 0, count = body.corners.size(); i < count; ++i) body.corners.push_back(body.corners[i] + hole.direction * body.length);
    return body;
}

// Seen from there.
Outline getBox(std::span<const XYZ> points, Trf place) {
    Outline box;
    if (place.invert()) return box;
    for (const XYZ& p : points) box.add(place.point(p));
    return box;
}

Err createShape(ExportSession& session, const HostObj& host, const HostCut& hole, const HoleBody& body, IFCAnyHandleOwner& shape) {
    if (!hole.loop) {
        ElementShape solid;
        solid.solids.push_back(hole.solid->copy());
        IFCExportBodyParams measures;
        return exportBody(session, host, host.getCategoryId(), solid, {}, &measures, shape);
    }
    // Outlines may lie at a slant to the way in which they are carried.
    Plane plane;
    if (Err err = body.loop.getPlane(plane)) return err;
    const double depth = body.length * std::abs(vecDot(plane.getNorm(), hole.direction)) * session.getLinearScale();
    return createBodyShapeRepresentation(session, host, host.getCategoryId(), {&body.loop, 1}, plane, hole.direction, depth, shape);
}

// Openings of the document keep their ids. A door keeps its own for itself.
AString getOpeningId(const ExportSession& session, const Element* cutter) {
    if (!cutter) return generateIFCGuid();
    return dynamic_cast<const OpeningBase*>(cutter) ? getIFCGUID(*cutter) : getIFCGUID(session.getDocument(), cutter->getId());
}

IFCLabel getOpeningName(const Element& host, const Element* cutter) {
    const Element& named = cutter && !cutter->getName().empty() ? *cutter : host;
    return getNameOverride(named, named.getName().empty() ? IFCLabel() : IFCLabel(named.getName()));
}

const HostPart* findPart(std::span<const HostPart> parts, const HostCut& hole) {
    if (parts.size() == 1) return &parts[0];
    const XYZ middle = hole.loop ? hole.loop->getBBox().getCenter() : XYZ();
    Outline box;
    if (!hole.loop && hole.solid && hole.solid->computeBBoxes(box)) return nullptr;
    const XYZ place = hole.loop ? middle : box.getCenter();
    for (const HostPart& part : parts) {
        const Outline around = part.outline.getBBox();
        if (place.x >= around.min.x && place.x <= around.max.x && place.y >= around.min.y && place.y <= around.max.y) return &part;
    }
    return nullptr;
}

}  // namespace

bool makesOwnOpening(const HostObj& host, const Element& cutter) {
    const auto* const instance = dynamic_cast<const FamilyInstance*>(&cutter);
    if (!instance || !dynamic_cast<const VWall*>(&host)) return false;
    const IFCExportType type = getExportTypeFromCategoryId(instance->getCategoryId()).type;
    if (type != IFCExportType::IfcDoor && type != IFCExportType::IfcWindow) return false;
    const std::vector<HostCut> cuts = host.getCutsBy(cutter.getId());
    return cuts.size() == 1 && cuts[0].loop;
}

WrittenOpening createOpening(ExportSession& session, const HostObj& host, const IFCAnyHandle& hostHandle, const HostCut& hole,
                             WrittenCut::Kind kind, const Element* cutter) {
    IFCFileOwner& file = session.getFileOwner();
    const IFCAnyHandle hostPlacement = getObjectPlacement(hostHandle);
    const HoleBody body = makeBody(host, hole);
    const Outline box = getBox(body.corners, getPlaceInDocument(session, hostPlacement));
    if (body.corners.empty() || !vecIsFinite(box.min)) return {};

    const XYZ corner = box.min * session.getLinearScale();
    WrittenOpening opening{.placement = createLocalPlacementFromVecs(file, hostPlacement, &corner)};
    IFCAnyHandleOwner shape;
    {
        const PlacementFrame inOpening(session, opening.placement);
        if (createShape(session, host, hole, body, shape)) return {};
    }
    opening.handle = file.createOpeningElement(
        getOpeningId(session, cutter), session.getOwnerHistoryHandle(), getOpeningName(host, cutter), {},
        kind == WrittenCut::Recess ? "Recess" : "Opening", opening.placement,
        file.createProductDefinitionShape({}, {}, {shape.relinquish()}), createElementIdLabel(cutter));
    relateOpening(session, hostHandle, opening.handle);
    const Outline outline = hole.loop ? hole.loop->getBBox() : getBox(body.corners, {});
    opening.height = outline.max.z - outline.min.z;
    opening.width = std::hypot(outline.max.x - outline.min.x, outline.max.y - outline.min.y);
    return opening;
}

// Notches and holes that are drawn in the elevation of a wall.
static void exportElevationOpenings(ExportSession& session, const VWall& wall, const IFCAnyHandle& handle, IFCProductWrapper& wrapper,
                                    IFCLevelInfo* storey) {
    ElevationParts elevation;
    if (readElevation(wall, elevation)) return;    // then it isn't written as an extrusion, and its body has them
    for (CurveLoop& loop : elevation.openings) {
        const HostCut hole{.loop = std::move(loop), .direction = wall.getElevationPlane().getNorm()};
        wrapper.addElement(createOpening(session, wall, handle, hole, WrittenCut::Opening, nullptr).handle, storey, nullptr, true);
    }
}

void exportOpenings(ExportSession& session, const HostObj& host, std::span<const HostPart> parts, IFCProductWrapper& wrapper,
                    IFCLevelInfo* storey) {
    if (const auto* wall = dynamic_cast<const VWall*>(&host)) exportElevationOpenings(session, *wall, parts[0].handle, wrapper, storey);
    for (const WrittenCut& cut : readCuts(host)) {
        if (cut.kind == WrittenCut::Clip) continue;
        const Element* const cutter = host.getDocument()->getElement(cut.step.elementId);
        if (cutter && makesOwnOpening(host, *cutter)) continue;
        const HostPart* const part = findPart(parts, cut.hole);
        const WrittenOpening opening =
            part && part->handle.hasValue() ? createOpening(session, host, part->handle, cut.hole, cut.kind, cutter) : WrittenOpening();
        if (!opening.handle.hasValue()) {
            dbgWarn("IFC: Couldn't write the opening that element %d makes in element %d.", cut.step.elementId.asInt(), host.getId().asInt());
            continue;
        }
        wrapper.addElement(opening.handle, storey, nullptr, true);
        OpeningRecords& records = session.openings;
        if (const auto waiting = records.needed.find(cut.step.elementId); waiting != records.needed.end()) {
            if (existsInModel(waiting->second)) relateFilling(session, opening.handle, waiting->second);
            records.needed.erase(waiting);
        }
        records.made[cut.step.elementId] = opening.handle;
    }
}
