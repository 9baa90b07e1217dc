// Columns, beams, members and plates that show a shape of their type become instances of a family, which all of that shape
// have in common. Others are refused, and go the generic way.
#include "host/base/Err.h"
#include "host/base/Resources.h"
#include "module/import/creation/ElementCreatorSet.h"
#include "module/import/creation/families/ShapeKeys.h"
#include "module/import/creation/families/StructuralElementCreator.h"
#include "module/import/creation/families/StructuralShapes.h"
#include "module/import/openings/ProductOpenings.h"
#include "module/import/products/MappedShape.h"
#include "module/import/products/ProductInstances.h"
#include "module/import/products/ProductMaterial.h"
#include "module/import/products/ProductNames.h"
#include "module/import/products/ProductReaders.h"
#include "module/import/products/PropertyReader.h"
#include "module/import/products/TypesInFile.h"
#include "module/import/session/ImportSession.h"
#include "module/import/session/Relations.h"

namespace {

struct MemberData {
    IFCAnyHandle product;
    MappedShape mapped;
    std::vector<ProductDrawing> drawings;    // in the axes of the mapped shape
    IFCPropertyMap properties;
    bool isLoadBearing = false, isCut = false;
    ElementId category, material;

    bool isColumn() const { return category == OST_Columns || category == OST_StructuralColumns; }
};

// --- what it is ------------------------------------------------------------------------------------------------------

Err readDrawings(ImportSession& session, MemberData& member) {
    if (Err err = processIFCProductRepresentations(member.product, session, member.drawings)) return err;
    Trf fromModel = member.mapped.trf;
    if (Err err = fromModel.invert()) return err;
    for (ProductDrawing& drawing : member.drawings) drawing.transform(fromModel);
    return 0;
}

Err readMember(const IFCAnyHandle& product, ImportSession& session, const ProductImportOptions& options, MemberData& member) {
    std::optional<MappedShape> mapped = findMappedShape(product, session);
    if (!mapped) return kNotImported;
    member.product = product;
    member.mapped = std::move(*mapped);
    if (Err err = readDrawings(session, member)) return err;
    member.isCut = hasOpenings(product, session, options.openingsOfWhole);
    if (Err err = processIFCPropertyDefinitions(session, product, member.properties)) return err;
    member.isLoadBearing = product.isType(IFCEntityType::IfcColumn) && getBoolPropertyValue("Pset_ColumnCommon:LoadBearing", false, member.properties);
    member.category = chooseCategory(product, member.properties, session, options);
    member.material = getProductMaterial(product, session);
    return 0;
}

// --- its shape -------------------------------------------------------------------------------------------------------

// What stands in an opening of a member comes in, but doesn't move with it as it would with a wall.
void warnOfFillings(const IFCAnyHandle& product, ImportSession& session) {
    for (const IFCAnyHandle& opening : getOpenings(product, session))
        if (!getFillings(opening).empty())
            session.getWarnings().add(AString::format("IFC: Ignoring filling for IfcOpening (#%d) in (#%d).", opening.stepId(), product.stepId()));
}

// Openings are placed by themselves, so a member is cut where it stands.
Err readCutShape(const MemberData& member, ImportSession& session, const ProductImportOptions& options, ProductShape& shape) {
    Trf fromModel = member.mapped.trf;
    if (Err err = fromModel.invert()) return err;
    if (Err err = processIFCBodyRepresentations(member.product, session, BodyUse::Cut, shape)) return err;
    setProductMaterial(shape, member.material, session);
    cutOpenings(member.product, session, options.openingsOfWhole, shape);
    warnOfFillings(member.product, session);
    shape.transform(fromModel);
    return 0;
}

// In the axes of the mapped shape.
Err readShape(const MemberData& member, ImportSession& session, const ProductImportOptions& options, ProductShape& shape) {
    if (member.isCut) return readCutShape(member, session, options, shape);
    if (Err err = readMappedShape(member.mapped, session, shape)) return err;
    setProductMaterial(shape, member.material, session);
    return 0;
}

// A column that is one uncut solid and stands upright can follow its levels. Whatever else belongs to a column, such as plates
// at its ends or the slope of a roof, would be stretched with it. Its family stands on the height 0, whatever the axes of the
// file are.
void standOnLevel(const MemberData& member, ProductShape& shape, StructuralShape& shared) {
    const std::vector<IFCImportExtrusionData>& solids = shape.solids.getAllExtrusions();
    if (!member.isColumn() || solids.size() != 1 || !shape.hasPlainSolidsOnly()) return;
    const IFCExtrusion& column = solids[0].getExtrusion(0);
    const double up = member.mapped.trf.vector(column.direction).z, height = column.depth;
    if (column.isOblique() || !almostEqual(std::abs(up), 1)) return;

    const XYZ axis = up > 0 ? column.direction : -column.direction;
    Trf toFamily = shared.trf = Plane(axis, {}).getTrf();
    if (toFamily.invert()) return;    // never
    shape.transform(toFamily);
    const BBox box = getExtent(column);
    if (std::abs(box.max.z - box.min.z - height) > kVertexTolerance) return;    // its ends slope
    shape.transform(Trf::translation({0, 0, -box.min.z}));
    shared.trf.origin = axis * box.min.z;
    shared.height = height;
}

// --- its family ------------------------------------------------------------------------------------------------------

ResourceId getNameOfCategory(const MemberData& member) {
    if (member.category == OST_StructuralColumns) return IDS_STRUCTURAL_COLUMNS;
    return member.category == OST_Columns ? IDS_COLUMNS : IDS_STRUCTURAL_FRAMING;
}

FamilyKey startKey(const MemberData& member, ImportSession& session) {
    const IFCAnyHandle type = getTypeObject(member.product);
    FamilyKey key{.name = AString::format("%s %s", member.product.getTypeName(), getTypeName(member.product, type))};
    key.add(getNumberOfType(type, session));
    key.add(member.category);
    key.add(member.material);
    return key;
}

Err makeFamily(const MemberData& member, ImportSession& session, const ProductImportOptions& options, StructuralShape& shared) {
    ProductShape shape{.solids = IFCImportManyExtrusionData({.isLong = member.product.isType(IFCEntityType::IfcBeam)})};
    if (Err err = readShape(member, session, options, shape)) return err;
    shared.openings = shape.getOpeningEntities();
    standOnLevel(member, shape, shared);
    for (IFCImportExtrusionData& solid : shape.solids.getAllExtrusionsForWrite()) solid.flipDownwardExtrusions();
    Trf toFamily = shared.trf;
    if (Err err = toFamily.invert()) return err;
    std::vector<ProductDrawing> drawings = member.drawings;
    for (ProductDrawing& drawing : drawings) drawing.transform(toFamily);

    FamilyKey key = startKey(member, session);
    addSolidsTo(key, shape.solids, shared.height.has_value());
    key.add(shape.openings.size());
    // Shapes of faces are long to compare, so those of two representations never share a family.
    if (shape.graphics.numSubNodes() > 0) member.mapped.addTo(key, session);
    if (member.isCut) addGraphicsTo(key, shape.graphics);
    addDrawingsTo(key, drawings);
    ElementCreatorSet& creators = session.getElemCreatorSet();
    shared.family = creators.findFamily(key);
    if (shared.family != invalidCreatorId) return 0;
    shared.family = creators.addFamily(key, std::make_unique<StructuralElementCreator>(StructuralData{
        .name = getNameWithDefault(member.product, getNameOfCategory(member)), .number = member.product.stepId(), .category = member.category,
        .shape = std::move(shape), .followsLevels = shared.height.has_value(), .drawings = std::move(drawings)}));
    return 0;
}

Err findOrMakeFamily(const MemberData& member, ImportSession& session, const ProductImportOptions& options, StructuralShape& shared) {
    if (member.isCut) return makeFamily(member, session, options, shared);
    FamilyKey key = startKey(member, session);
    member.mapped.addTo(key, session);
    addDrawingsTo(key, member.drawings);
    const Trf& trf = member.mapped.trf;
    if (member.isColumn()) key.add(XYZ(trf.x.z, trf.y.z, trf.z.z));    // what is up
    if (const StructuralShape* known = session.getStructuralShapes().find(key)) {
        shared = *known;
        return 0;
    }
    if (Err err = makeFamily(member, session, options, shared)) return err;
    session.getStructuralShapes().add(key, shared);
    return 0;
}

void addMember(MemberData member, const StructuralShape& shared, ImportSession& session, const ProductImportOptions& options) {
    const Trf trf = Trf::concatTrf(member.mapped.trf, shared.trf);
    keepIdsAndNames(shared.openings, member.properties);
    InstanceElementCreator& instance =
        addInstance(member.product, {shared.family, member.category}, trf, std::move(member.properties), session, options);
    if (shared.height) instance.setTop(trf.origin.z + *shared.height);
    if (member.isLoadBearing) instance.setStructuralType(StructuralType::Column), instance.setStructuralMaterial(member.material);
}

}  // namespace

Err processIFCStructuralElement(const IFCAnyHandle& product, ImportSession& session, ProductImportOptions& options) {
    MemberData member;
    if (Err err = readMember(product, session, options, member)) return err;
    StructuralShape shared;
    if (Err err = findOrMakeFamily(member, session, options, shared)) return err;
    addMember(std::move(member), shared, session, options);
    options.setContentFound();
    return importDecomposedParts(product, session, options);
}
