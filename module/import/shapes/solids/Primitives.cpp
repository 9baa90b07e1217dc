// Reads blocks, cylinders, cones and spheres. Each is made at the origin and then placed.
#include "host/base/Err.h"
#include "host/document/display/GGroup.h"
#include "host/geometry/solids/Solids.h"
#include "module/common/EntityRows.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/common/PlacementReader.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ImportInfoIFC.h"
#include "module/import/session/ImportSession.h"
#include "module/import/shapes/ItemReaders.h"
#include "module/import/shapes/curves/Points.h"

namespace {

constexpr XYZ kX{1, 0, 0}, kY{0, 1, 0}, kZ{0, 0, 1};

using PrimitiveSizes = std::array<double, 3>;    // in feet, in the order of the entity's attributes

CurveLoop makeArcs(double radius, double endAngle) {
    CurveLoop loop(endAngle < 2 * kPi);
    loop.append(GArc({}, radius, kX, kY, 0, kPi));
    if (endAngle > kPi) loop.append(GArc({}, radius, kX, kY, kPi, endAngle));
    return loop;
}

Err processIFCBlock(const PrimitiveSizes& sizes, Geometry& solid) {
    const CurveLoop base = CurveLoop::polygon({{}, {sizes[0], 0, 0}, {sizes[0], sizes[1], 0}, {0, sizes[1], 0}});
    return solid.extrudeCurveLoops({&base, 1}, kZ, sizes[2]);
}

Err processIFCRightCircularCylinder(const PrimitiveSizes& sizes, Geometry& solid) {
    const CurveLoop base = makeArcs(sizes[1], 2 * kPi);
    return solid.extrudeCurveLoops({&base, 1}, kZ, sizes[0]);
}

Err processIFCRightCircularCone(const PrimitiveSizes& sizes, Geometry& solid) {
    const CurveLoop half = CurveLoop::polygon({{}, {sizes[1], 0, 0}, {0, 0, sizes[0]}});
    return createRevolvedSolid({}, kZ, {&half, 1}, 0, 2 * kPi, solid);
}

Err processIFCSphere(const PrimitiveSizes& sizes, Geometry& solid) {
    CurveLoop half = makeArcs(sizes[0], kPi);
    half.append(GLine({-sizes[0], 0, 0}, {sizes[0], 0, 0}));
    half.updateCurveLoopOpenStatus();
    return createRevolvedSolid({}, kX, {&half, 1}, 0, 2 * kPi, solid);
}

constexpr struct PrimitiveRow {
    IFCEntityType type;
    std::array<const char*, 3> sizeAttributes;
    Err (*make)(const PrimitiveSizes& sizes, Geometry& solid);
} kPrimitives[] = {
    {IFCEntityType::IfcBlock, {"XLength", "YLength", "ZLength"}, &processIFCBlock},
    {IFCEntityType::IfcRightCircularCylinder, {"Height", "Radius"}, &processIFCRightCircularCylinder},
    {IFCEntityType::IfcRightCircularCone, {"Height", "BottomRadius"}, &processIFCRightCircularCone},
    {IFCEntityType::IfcSphere, {"Radius"}, &processIFCSphere},
};

// Reads the sizes in feet. Fails unless all are positive.
Err readSizes(const IFCAnyHandle& item, const PrimitiveRow& row, double scale, PrimitiveSizes& sizes) {
    for (std::size_t i = 0; i < sizes.size() && row.sizeAttributes[i]; ++i) {
        sizes[i] = item.getReal(row.sizeAttributes[i]) * scale;
        if (!(sizes[i] >= kTolerance) || !std::isfinite(sizes[i])) return kEmptyShape;
    }
    return 0;
}

}    // namespace

Err processIFCCsgPrimitive(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target) {
    if (!target.group) return kNotImported;
    const PrimitiveRow* const row = findRow(kPrimitives, item);
    if (!row) return leaveOut(item, session.getWarnings());
    IFCImportTrfScope scope(session);
    if (processIFCAxis2Placement(item.get("Position"), scope)) return kNotImported;
    PrimitiveSizes sizes{};
    if (Err err = readSizes(item, *row, session.getLengthScale(), sizes)) return err;

    auto solid = std::make_unique<Geometry>();
    if (row->make(sizes, *solid) || solid->transform(getLocalFrame(session.getImportInfoIFC()))) return kNotImported;
    target.group->attachSubNode(std::move(solid));
    return 0;
}

// Reads the content of an IfcCsgSolid, which only wraps a primitive or a boolean result.
Err readCsgSolid(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target) {
    const IFCAnyHandle tree = item.get("TreeRootExpression");
    return tree.hasValue() ? processIFCRepresentationItem(tree, session, target) : kNotImported;
}
