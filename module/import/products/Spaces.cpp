// Spaces become rooms. One without an outline on the ground would be no room, and is left out.
#include "host/document/display/GGroup.h"
#include "host/geometry/solids/FaceMerger.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/common/NamedAttributes.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/creation/RoomElementCreator.h"
#include "module/import/products/ProductReaders.h"
#include "module/import/products/PropertyReader.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ImportSession.h"
#include "module/import/session/ImportTexts.h"
#include "module/import/shapes/ConnectionGeometry.h"
#include "module/import/shapes/ObjectPlacements.h"
#include "module/import/shapes/RepresentationChoice.h"
#include "module/import/shapes/RepresentationReader.h"
#include "module/import/shapes/solids/ExtrusionData.h"

namespace {

// What stands on the largest level face that looks down. Many programs write spaces as faces, often as triangles.
Err readFloor(const IFCAnyHandle& representation, ImportSession& session, IFCExtrusion& body) {
    constexpr double kLevel = 1e-6;
    GRep shape;
    if (Err err = readRepresentation(representation, session, {.group = &shape, .noMeshForLargeShells = true})) return err;
    double largest = 0;
    forEachNode(shape, [&](const GNode& node, const Trf& trf) {
        if (node.getGNodeType() != GNodeType::BRep) return;
        Geometry solid = static_cast<const Geometry&>(node);
        BBox box;
        if (solid.transform(trf) || solid.computeBBoxes(box)) return;
        mergeFlatNeighbours(solid);
        for (const Face& face : solid.faces()) {
            if (!face.isPlanar() || face.getOutwardNormal().z > kLevel - 1 || face.getArea() <= largest) continue;
            largest = face.getArea();
            body.loops.clear();
            std::vector<const EdgeLoop*> outer, holes;
            face.getOuterLoops(outer, holes);
            for (const auto* loops : {&outer, &holes})
                for (const EdgeLoop* loop : *loops) body.loops.push_back(convertEdgeLoopToCurveLoop(*loop));
            body.direction = body.normal = {0, 0, 1};
            body.depth = box.max.z - box.min.z;
        }
    });
    return largest > 0 ? 0 : kNotImported;
}

// Rooms have level floors, so an outline that leans is seen from above.
void levelOutlines(IFCExtrusion& body) {
    if (almostEqual(std::abs(body.normal.z), 1)) return;
    for (CurveLoop& loop : body.loops) {
        std::vector<XYZ> points = loop.tessellate();
        for (XYZ& point : points) point.z = 0;
        loop = CurveLoop::polygon(points);
    }
}

Err readSpaceBody(const IFCAnyHandle& space, ImportSession& session, IFCExtrusion& body) {
    const IFCAnyHandle representation = getBodyRepresentation(space);
    if (!representation.hasValue()) return kNotImported;
    IFCImportManyExtrusionData record({.warnOnNotFound = false, .facesAccepted = false});
    if (readRepresentation(representation, session, {.record = &record}) || record.getAllExtrusions().empty())
        return readFloor(representation, session, body);
    body = record.getAllExtrusions()[0].getExtrusion(0);
    const XYZ& direction = body.direction;
    if (!almostEqual(std::abs(direction.z), 1))
        dbgWarn("IFC: Space #%d has extrusion direction (%.2lf, %.2lf, %.2lf).", space.stepId(), direction.x, direction.y, direction.z);
    if (!(std::abs(direction.z) > kTolerance)) return kNotImported;
    levelOutlines(body);
    return 0;
}

bool isAnyOf(const IFCAnyHandle& element, std::initializer_list<IFCEntityType> types) {
    return std::ranges::any_of(types, [&](IFCEntityType type) { return element.isType(type); });
}

// Walls are drawn already, and what stands in them.
bool isDrawnAnyway(const IFCAnyHandle& boundary) {
    const IFCAnyHandle element = boundary.get("RelatedBuildingElement");
    if (isAnyOf(element, {IFCEntityType::IfcDoor, IFCEntityType::IfcWindow, IFCEntityType::IfcOpeningElement})) return true;
    return boundary.getEnum("PhysicalOrVirtualBoundary").compareNoCase("VIRTUAL") != 0 &&
           isAnyOf(element, {IFCEntityType::IfcWall, IFCEntityType::IfcSlab, IFCEntityType::IfcRoof});
}

// As the floor of a gallery does over the hall below. It parts storeys, not the rooms that a plan shows.
bool isFloor(const std::vector<CurveLoop>& outlines) {
    BBox box;
    for (const CurveLoop& outline : outlines) {
        if (outline.isOpen()) return false;
        box.add(outline.getBBox());
    }
    return box.max.z - box.min.z <= kVertexTolerance;
}

// Where the room ends without a wall. Fails when the file doesn't say, or not in every place.
Err readBoundaries(const IFCAnyHandle& space, ImportSession& session, std::vector<CurveLoop>& outlines) {
    IFCHandleSet boundaries;
    space.getIfExist("BoundedBy", boundaries);
    if (boundaries.empty()) return kNotImported;
    for (const IFCAnyHandle& boundary : boundaries) {
        const IFCAnyHandle geometry = boundary.get("ConnectionGeometry");
        if (!geometry.hasValue() || isDrawnAnyway(boundary)) continue;
        std::vector<CurveLoop> found;
        if (Err err = readConnectionGeometry(geometry, session, found)) return err;
        if (!isFloor(found)) std::ranges::move(found, std::back_inserter(outlines));
    }
    return 0;
}

}  // namespace

Err importSpace(const IFCAnyHandle& space, ImportSession& session, ProductImportOptions& options) {
    if (session.getVoidedElements().contains(space.stepId())) dbgWarn("IFC: Can't handle openings in IfcSpace; ignoring.");
    IFCImportTrfScope scope(session);
    if (Err err = readObjectPlacement(getObjectPlacement(space), session, scope)) return err;
    IFCExtrusion body;
    if (Err err = readSpaceBody(space, session, body)) return err;
    std::vector<CurveLoop> boundaries;
    const bool hasBoundaries = readBoundaries(space, session, boundaries) == 0;
    IFCPropertyMap properties;
    if (Err err = readObjectProperties(session, space, properties)) return err;
    if (options.level == defaultLevelCreatorId)
        session.getWarnings().add(getImportText(IDS_IFC_SPACE_OUTSIDE_STOREY, space.stepId()));

    const AString name = space.getString("LongName");
    auto creator = std::make_unique<RoomElementCreator>(name.empty() ? AString::loadString(IDS_ROOM) : name, space.getString("Name"),
                                                        space.getString("Description"), std::move(properties), space.getString("GlobalId"));
    session.getCreators().addBoundaryLoops(hasBoundaries ? boundaries : body.loops, options.level);
    creator->setLevelCreatorId(options.level);
    creator->setHeight(std::abs(body.getPath().z));
    creator->setBoundaryLoops({std::make_move_iterator(body.loops.begin()), std::make_move_iterator(body.loops.end())});
    session.getCreators().addCreator(space.stepId(), std::move(creator));
    options.setContentFound();
    return 0;
}

// Where two rooms meet without a wall. Few have a shape: the rooms know the place, and it is drawn with them.
Err importVirtualElement(const IFCAnyHandle& element, ImportSession&, ProductImportOptions&) {
    return getRepresentation(element).hasValue() ? kUnsupported : 0;
}
