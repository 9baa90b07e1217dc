// Shape representations, and copies of products that share their items.
#include "module/export/geometry/ShapeRepresentations.h"

#include "host/document/interop/Exporter.h"
#include "host/document/model/BuiltInCategories.h"
#include "module/common/GeometricEntities.h"
#include "module/common/NamedAttributes.h"
#include "module/export/geometry/ProductCopies.h"
#include "tests/module/export/session/OpenExport.h"

namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;
using ::testing::Pair;

class Shapes : public OpenExport {
protected:
    struct Thing final : ElementKind<Thing> {};

    Shapes() {
        layers.set("Stairs", "", -1, {"A-STRS", ""});
        session.getCurrentExporter().layerTable = &layers;
        stairs.setCategoryId(OST_Stairs);
    }

    IFCAnyHandle createPoint() { return file.createCartesianPoint(XYZ(1, 2, 3)); }
    IFCAnyHandle createShape(const std::set<IFCAnyHandle>& items) {
        return file.createProductDefinitionShape("shape", {},
                                                 {file.createShapeRepresentation(context, "Body", "Brep", items)});
    }

    ExportLayerTable layers;
    Element& stairs = document.add(std::make_unique<Thing>());
    IFCTransaction transaction{file};
    const IFCAnyHandle context = file.createInstance("IfcGeometricRepresentationContext");
};

TEST_F(Shapes, AreAssignedToTheLayerOfTheirCategory) {
    const IFCAnyHandle first = createPoint(), second = createPoint();
    const IFCAnyHandle body =
        createOrExtendShapeRepresentation(session, stairs, context, "Body", "Brep", {first, second});
    const IFCAnyHandle other = createOrExtendShapeRepresentation(session, document.add(std::make_unique<Thing>()),
                                                                 context, "Body", "Brep", {first});
    EXPECT_THAT(getItems(body), ElementsAre(first, second));
    EXPECT_EQ(getRepresentationIdentifierLabel(body), "Body");
    EXPECT_EQ(getRepresentationTypeLabel(body), "Brep");
    EXPECT_EQ(getContextOfItems(body), context);
    EXPECT_TRUE(other.hasValue()) << "although its category has no layer";
    EXPECT_THAT(session.getPresentationLayerSetMap(), ElementsAre(Pair(AString("A-STRS"), ElementsAre(body))));
    session.getCurrentExporter().layerTable = nullptr;
    registerShapeForPresentationLayer(session, stairs, OST_Stairs, other);
    EXPECT_THAT(session.getPresentationLayerSetMapForWrite()["A-STRS"], ElementsAre(body));
}

TEST_F(Shapes, AreReusedAsMappedItems) {
    const IFCAnyHandle shape = file.createShapeRepresentation(context, {}, {}, {createPoint()});
    const IFCAnyHandle map = file.createRepresentationMap(file.createAxis2Placement3D(), shape);
    const IFCAnyHandle item = createMappedItemWithOffset(file, map, {4, 5, 6});
    const IFCAnyHandle target = item.get("MappingTarget");
    EXPECT_EQ(item.get("MappingSource"), map);
    EXPECT_THAT(getCoordinates(target.get("LocalOrigin")), ElementsAre(4, 5, 6));
    EXPECT_EQ(target.getReal("Scale"), 1);
    EXPECT_FALSE(target.get("Axis1").hasValue());
}

// Copies of a stair flight have a GlobalId, a placement and a representation of their own. Their other attributes are
// the same.
TEST_F(Shapes, CopiesShareTheirItems) {
    const IFCAnyHandle item = createPoint(), history = file.createInstance("IfcOwnerHistory");
    const IFCAnyHandle storeyPlacement = file.createLocalPlacement({}, file.createAxis2Placement3D());
    const IFCAnyHandle placement = file.createLocalPlacement(storeyPlacement, file.createAxis2Placement3D({0, 0, 3}));
    const IFCAnyHandle flight =
        file.createStairFlight("guid", history, "Flight", {}, "Run", storeyPlacement, createShape({item}), "4711",
                               EDMInteger(12), {}, IFCValue::createAsPositiveLengthMeasure(0.5), {});
    const IFCAnyHandle first = copyStairFlight(session, stairs, flight, placement);
    const IFCAnyHandle second = copyStairFlight(session, stairs, flight, placement);

    EXPECT_NE(first.getString("GlobalId"), second.getString("GlobalId"));
    EXPECT_EQ(first.getString("GlobalId").size(), 22u);
    for (const IFCAnyHandle& copy : {first, second}) {
        EXPECT_EQ(copy.get("OwnerHistory"), history);
        EXPECT_EQ(getNameLabel(copy), "Flight");
        EXPECT_FALSE(getOptionalDescriptionLabel(copy).hasValue());
        EXPECT_EQ(getObjectType(copy), "Run");
        EXPECT_EQ(copy.getString("Tag"), "4711");
        EXPECT_EQ(AttributeGetter<EDMInteger>{"NumberOfRiser"}(copy).value, 12);
        EXPECT_FALSE(AttributeGetter<EDMInteger>{"NumberOfTreads"}(copy).hasValue());
        EXPECT_EQ(AttributeGetter<EDMReal>{"RiserHeight"}(copy).value, 0.5);
        EXPECT_FALSE(AttributeGetter<EDMReal>{"TreadLength"}(copy).hasValue());

        EXPECT_NE(getObjectPlacement(copy), placement);
        EXPECT_EQ(getRelativePlacement(getObjectPlacement(copy)), getRelativePlacement(placement));
        EXPECT_EQ(getPlacementRelTo(getObjectPlacement(copy)), storeyPlacement);

        ASSERT_EQ(getRepresentations(copy).size(), 1u);
        EXPECT_NE(getRepresentations(copy)[0], getRepresentations(flight)[0]);
        EXPECT_THAT(getItems(getRepresentations(copy)[0]), ElementsAre(item));
        EXPECT_EQ(getNameLabel(getRepresentation(copy)), "shape");
    }
    EXPECT_EQ(session.getPresentationLayerSetMapForWrite()["A-STRS"].size(), 2u);
    EXPECT_THAT(recorder.texts(Diagnostic::Warning), IsEmpty());
}

TEST_F(Shapes, CopiesKeepTheClassOfTheirProduct) {
    const IFCAnyHandle placement = file.createLocalPlacement({}, file.createAxis2Placement3D());
    const IFCAnyHandle landing = file.createSlab("guid", {}, {}, {}, {}, placement, {}, "Landing", {});
    const IFCAnyHandle slab = copySlab(session, stairs, landing, placement);
    EXPECT_TRUE(slab.isTypeOf("IfcSlab"));
    EXPECT_EQ(slab.getEnum("PredefinedType"), "LANDING");
    EXPECT_FALSE(getRepresentation(slab).hasValue());

    const IFCAnyHandle flight = file.createRampFlight("guid", {}, {}, {}, {}, placement, {}, {});
    EXPECT_TRUE(copyRampFlight(session, stairs, flight, placement).isTypeOf("IfcRampFlight"));
    const IFCAnyHandle member = file.createMember("guid", {}, {}, {}, {}, placement, {}, {});
    EXPECT_TRUE(copyMember(session, stairs, member, placement).isTypeOf("IfcMember"));
    EXPECT_THAT(recorder.texts(Diagnostic::Warning), IsEmpty());
}

TEST_F(Shapes, MissingProductsHaveNoCopies) {
    const IFCAnyHandle placement = file.createLocalPlacement({}, file.createAxis2Placement3D());
    IFCAnyHandle deleted = file.createMember("guid", {}, {}, {}, {}, placement, {}, {});
    const IFCAnyHandle copyOfDeleted = deleted;
    deleted.Delete();
    for (const IFCAnyHandle& missing : {deleted, copyOfDeleted})
        EXPECT_FALSE(copyMember(session, stairs, missing, placement).hasValue());
}

TEST_F(Shapes, AreSharedIfTheyCantBeCopied) {
    const IFCAnyHandle styled = file.createStyledRepresentation(context, {}, {}, {createPoint()});
    const IFCAnyHandle shape = file.createProductDefinitionShape({}, {}, {styled});
    const IFCAnyHandle copy = copyProductDefinitionShape(session, stairs, shape);
    EXPECT_NE(copy, shape);
    EXPECT_THAT(getRepresentations(copy), ElementsAre(styled));
    EXPECT_THAT(recorder.texts(Diagnostic::Warning),
                ElementsAre("IFC: Unexpected type of IFCAnyHandle on export for copy, using original."));
    EXPECT_FALSE(copyProductDefinitionShape(session, stairs, {}).hasValue());
}

}    // namespace
