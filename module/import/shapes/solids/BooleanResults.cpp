// Shapes that others cut or add to. Extruded solids that are cut by planes and by others of their kind stay what they are,
// with their cuts beside them, where there is a record for it; all others are combined here.
#include "host/document/display/GGroup.h"
#include "host/geometry/solids/Solids.h"
#include "module/import/session/ImportDiagnostics.h"
#include "host/base/Err.h"
#include "module/import/session/ImportSession.h"
#include "module/import/session/ReadingGuard.h"
#include "module/import/shapes/ItemReaders.h"
#include "module/import/shapes/looks/GNodeStyles.h"
#include "module/import/shapes/solids/HalfSpaces.h"

namespace {

BooleanType readOperator(const IFCAnyHandle& item) {
    constexpr struct { const char* literal; BooleanType type; } kOperators[] = {
        {"UNION", BooleanType::Union}, {"DIFFERENCE", BooleanType::Difference}, {"INTERSECTION", BooleanType::Intersection}};
    const AString literal = item.getEnum("Operator");
    for (const auto& row : kOperators)
        if (literal.compareNoCase(row.literal) == 0) return row.type;
    dbgWarn("IFC: Unknown type of IfcBooleanOperator, assuming DIFFERENCE.");
    return BooleanType::Difference;
}

// --- solids that keep their cuts -------------------------------------------------------------------------------------

// Bodies of faces may be prisms.
bool canBeExtruded(const IFCAnyHandle& item) { return item.isType(IFCEntityType::IfcExtrudedAreaSolid) || item.isType(IFCEntityType::IfcFacetedBrep); }

bool canBeKept(IFCAnyHandle item) {
    for (std::size_t depth = 0; depth < ReadingGuard::kMaxDepth && item.isType(IFCEntityType::IfcBooleanResult); ++depth) {
        const IFCAnyHandle second = item.get("SecondOperand");
        const bool isKept = second.isType(IFCEntityType::IfcHalfSpaceSolid) || canBeExtruded(second);
        if (!isKept || readOperator(item) != BooleanType::Difference) return false;
        item = item.get("FirstOperand");
    }
    return canBeExtruded(item);
}

Err addCut(const IFCAnyHandle& operand, ImportSession& session, IFCImportExtrusionData& record) {
    if (record.getNumExtrusions() - record.getNumCuts() != 1) return kRecordRefused;
    const BBox extent = getExtent(record.getExtrusion(0));
    const auto add = [&](const IFCExtrusion& cut) { return bboxesOverlap(getExtent(cut), extent) ? record.addCut(cut) : 0; };
    if (operand.isType(IFCEntityType::IfcHalfSpaceSolid)) {
        IFCExtrusion volume;
        if (Err err = readHalfSpaceSolid(operand, session, extent, volume)) return err;
        return volume.loops.empty() ? 0 : add(volume);
    }
    IFCImportExtrusionData tool;
    if (Err err = readRepresentationItem(operand, session, {.record = &tool})) return err;
    for (int i = 0; i < tool.getNumExtrusions(); ++i) {
        IFCExtrusion cut = tool.getExtrusion(i);
        cut.cut = IFCCut::Solid;
        if (Err err = add(cut)) return err;
    }
    return 0;
}

Err readIntoRecord(const IFCAnyHandle& item, ImportSession& session, IFCImportExtrusionData& record) {
    if (!item.isType(IFCEntityType::IfcBooleanResult)) return readRepresentationItem(item, session, {.record = &record});
    if (Err err = readIntoRecord(item.get("FirstOperand"), session, record)) return err;
    return addCut(item.get("SecondOperand"), session, record);
}

// The record is as it was when it fails.
Err keepCuts(const IFCAnyHandle& item, ImportSession& session, IFCImportData* target) {
    IFCImportManyExtrusionData* const many = asManyExtrusionData(target);
    IFCImportExtrusionData* const single = asExtrusionData(target);
    if ((!many && !single) || !canBeKept(item)) return kRecordRefused;
    IFCImportExtrusionData read = many ? many->addExtrusionData() : *single;
    const Err err = single && single->getNumExtrusions() > 0 ? kRecordRefused : readIntoRecord(item, session, read);
    if (err && many) many->removeExtrusionData();
    if (!err) (many ? *many->getCurrentExtrusionData() : *single) = std::move(read);
    return err;
}

// --- solids that are combined now ------------------------------------------------------------------------------------

std::unique_ptr<Geometry> collectSolids(GGroup& shapes) {
    auto all = std::make_unique<Geometry>();
    for (int i = 0; i < shapes.numSubNodes(); ++i)
        if (const auto* solid = dynamic_cast<const Geometry*>(shapes.getSubNode(i))) all->addGeometry(*solid);
    return all;
}

// `first` is the extent of what it is used on.
Err readTool(const IFCAnyHandle& operand, ImportSession& session, const ShapeTarget& target, const BBox& first, BooleanType type, Geometry& tool) {
    if (operand.isType(IFCEntityType::IfcHalfSpaceSolid)) {
        IFCExtrusion volume;
        if (Err err = readHalfSpaceSolid(operand, session, first, volume)) return err;
        return volume.loops.empty() ? 0 : addExtrusionToGeometry(volume, tool);
    }
    GGroup shapes;
    ShapeTarget ofOperand = target;
    ofOperand.record = nullptr, ofOperand.group = &shapes, ofOperand.noMeshForLargeShells = true;
    // A long beam with sixty holes may notch a short one: fifty metres away nobody asks for its holes.
    if (type != BooleanType::Union) ofOperand.within = first;
    if (Err err = readRepresentationItem(operand, session, ofOperand)) return err;
    tool = *collectSolids(shapes);
    return tool.isEmpty() ? kEmptyShape : 0;
}

// Whether it changes anything where somebody asks.
bool matters(const Geometry& tool, const BBox& within) {
    BBox box;
    return within.isEmpty() || tool.computeBBoxes(box) || bboxesOverlap(box, within, kVertexTolerance);
}

}  // namespace

Err readBooleanResult(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target) {
    const IFCAnyHandle first = item.get("FirstOperand"), second = item.get("SecondOperand");
    if (!first.hasValue() || !second.hasValue()) return refuseWithoutValue(item, kSomeArgument);
    if (const Err err = keepCuts(item, session, target.record); !err || !target.group) return err;

    GGroup shapes;
    ShapeTarget ofOperand = target;
    ofOperand.record = nullptr, ofOperand.group = &shapes, ofOperand.noMeshForLargeShells = true;
    if (Err err = readRepresentationItem(first, session, ofOperand)) return err;
    std::unique_ptr<Geometry> solid = collectSolids(shapes);
    if (solid->isEmpty()) return kEmptyShape;
    BBox extent;
    if (solid->computeBBoxes(extent)) return kNotImported;
    Geometry tool;
    const BooleanType type = readOperator(item);
    Err err = readTool(second, session, target, extent, type, tool);
    const bool isApart = !err && (tool.isEmpty() || (type != BooleanType::Intersection && !matters(tool, target.within)));
    if (!err && !isApart) setLooksOfTool(tool, *solid), err = booleanSolidsCopySecondOperand(*solid, tool, type);
    if (err) addBooleanOperationWarning(first, second, &session.getWarnings());
    // A wall that isn't cut is worth more than none. What was to be left of an intersection nobody knows.
    if (err && type == BooleanType::Intersection) return kNotImported;
    if (solid->isEmpty() || (isApart && type == BooleanType::Intersection)) return kEmptyShape;
    target.group->attachSubNode(std::move(solid));
    return 0;
}
