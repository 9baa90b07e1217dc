#include "host/document/model/BuiltInParameters.h"
#include "host/document/model/StyleSettings.h"
#include "host/elements/annotation/ControlIcon.h"
#include "host/elements/annotation/ModelText.h"
#include "host/elements/components/FamilyInstance.h"
#include "host/elements/components/ImportSymbol.h"
#include "host/elements/shells/VWall.h"
#include "host/elements/sketch/DBView.h"
#include "host/geometry/solids/Geometry.h"
#include "tests/module/common/Near.h"
#include "tests/module/families/EditedWindow.h"

namespace {

using Window = EditedWindow;

TEST(KIVOtherElements, OpeningsGoThroughTheirHost) {
    Window window;
    const VWall& wall = *findHostWallInFamily(window.family);
    const double volumeBefore = wall.getGeometry()->getVolume();
    const ElementId verticalPlane = createNewSketchPlane(window.document, Plane({0, -1, 0}, {})).getId();
    CurveLoop circle;
    circle.append(GArc({0, 2, 5}, 1, {1, 0, 0}, {0, 0, 1}));    // off the sketch plane
    ElementId made;
    ASSERT_EQ(KIVDataAPI::createOpening(&window.document, wall.getId(), verticalPlane, circle, &made), 0);
    EXPECT_EQ(window.document.getElement(made)->getHostId(), wall.getId());
    EXPECT_NEAR(volumeBefore - wall.getGeometry()->getVolume(), kPi * wall.getWidth(), 1e-3);
}

TEST(KIVOtherElements, AreVisibleInTheRightViews) {
    Window window;
    ElementId text, curve, control;
    const ElementId view = DBViewPlan::create(window.document, window.family.getDummyRefId(0), "Plan")->getId();
    ASSERT_EQ(
        KIVDataAPI::createNewModelText(&window.document, 2, "12 b", {}, {1, 1, 0}, window.ground, 0x40 | 0x800, &text),
        0);
    BBox box;
    ASSERT_EQ(window.document.getElement(text)->getGRep()->getBBox(box), 0);
    EXPECT_THAT(box.min, Near(XYZ{1, 1, 0}));
    EXPECT_NEAR(box.max.y, 3, 1e-9);

    for (const ElementId planeOrView : {window.ground, view}) {
        ASSERT_EQ(KIVDataAPI::createSymbolicCurve(&window.document, GLine({0, 0, 0}, {4, 0, 0}), planeOrView, &curve),
                  0);
        const FamElemVisibility visibility = window.family.getVisibility(curve);
        EXPECT_TRUE(visibility.has(FamElemVisibility::Plan));
        EXPECT_FALSE(visibility.has(FamElemVisibility::In3d));
    }
    ASSERT_EQ(KIVDataAPI::createNewControl(&window.document, view, ControlIconType::FlipHands, {1, 2, 0}, &control), 0);
    const auto* icon = window.document.getElementAs<ControlIconElem>(control);
    ASSERT_TRUE(icon);
    EXPECT_EQ(icon->getType(), ControlIconType::FlipHands);
    EXPECT_EQ(icon->getOwnerDBViewId(), view);
}

// An opening of 3 by 4 feet, and the line that plans show for it.
TEST(KIVOtherElements, GrowWithTheirFamily) {
    Window window;
    const VWall& wall = *findHostWallInFamily(window.family);
    const double volumeBefore = wall.getGeometry()->getVolume();
    const ElementId verticalPlane = createNewSketchPlane(window.document, Plane({0, -1, 0}, {})).getId();
    ElementId opening, line, widthParameter, heightParameter;
    const CurveLoop outline = CurveLoop::polygon({{-1.5, 0, 0}, {1.5, 0, 0}, {1.5, 0, 4}, {-1.5, 0, 4}});
    ASSERT_EQ(KIVDataAPI::createOpening(&window.document, wall.getId(), verticalPlane, outline, &opening), 0);
    ASSERT_EQ(KIVDataAPI::createSymbolicCurve(&window.document, GLine({-1.5, 0, 0}, {1.5, 0, 0}), window.ground, &line),
              0);
    const auto bindParameter = [&](const char* name, double value, ElementId elementParameter,
                                   ElementId& familyParameter) {
        const ZUDParameterDefinition definition{.name = name, .type = ParamType::Value, .unit = UnitType::Length};
        ASSERT_EQ(KIVDataAPI::addExternallyBoundParameterToFamily(&window.document, definition, ParamStorage(value),
                                                                  opening, elementParameter, &familyParameter),
                  0);
    };
    bindParameter("Rough Width", 5, FAMILY_WIDTH_PARAM, widthParameter);
    bindParameter("Rough Height", 6, FAMILY_HEIGHT_PARAM, heightParameter);
    ASSERT_EQ(window.family.bindProp(line, FAMILY_WIDTH_PARAM, widthParameter), 0);
    EXPECT_NEAR(volumeBefore - wall.getGeometry()->getVolume(), 5 * 6 * wall.getWidth(), 1e-6);
    BBox box;
    ASSERT_EQ(window.document.getElement(line)->getGRep()->getBBox(box), 0);
    EXPECT_THAT(box.min, Near(XYZ{-2.5, 0, 0}));
    EXPECT_THAT(box.max, Near(XYZ{2.5, 0, 0}));
}

TEST(KIVOtherElements, SubcategoriesHaveTheStylesOfTheirParent) {
    Window window;
    const CategoryTableInterface& categories = *window.document.getStyleSettings()->getCategoryTable();
    for (const ElementId parent : {OST_Windows, OST_Furniture}) {
        ElementId made;
        ASSERT_EQ(KIVDataAPI::createSubcategory(&window.document, parent, "Frame", &made), 0);
        EXPECT_EQ(categories.findSubcategory(parent, "Frame"), made);
        EXPECT_TRUE(categories.getGStyleId(made).isValid());
        EXPECT_EQ(categories.getGStyleId(made, GStyleKind::Cut).isValid(), categories.getCategory(parent)->hasCutStyle);
    }
    EXPECT_NE(categories.getCategory(OST_Windows)->hasCutStyle, categories.getCategory(OST_Furniture)->hasCutStyle);
}

// The second body is added to the first one's family.
TEST(KIVOtherElements, FamiliesAreBuiltFromBodies) {
    for (const bool inPlace : {false, true}) {
        SCOPED_TRACE(inPlace);
        ADocument document;
        Geometry body;
        ASSERT_EQ(body.extrudeCurveLoops(std::vector{Window::rectangle({}, 4, 3)}, {0, 0, 1}, 2), 0);
        ZUDFamilyOutput made;
        ZUDFamilyCreationParameters parameters{
            .document = &document, .name = "Stove", .category = OST_Furniture, .geometry = &body, .isInPlace = inPlace};
        ASSERT_EQ(KIVDataAPI::createBRepFamily(parameters, made), 0);
        EXPECT_NEAR(document.getElement(made.symbol)->getGRep()->getVolume(), 24, 1e-9);
        EXPECT_EQ(document.getElementAs<Family>(made.family)->getName(), "Stove");
        EXPECT_EQ(document.getElementAs<FamilyInstance>(made.instance) != nullptr, inPlace);
        EXPECT_EQ(document.getElement(made.importInstance)->getTypeId(), made.importSymbol);
        body.place(Trf::translation({10, 0, 0}));
        const ZUDFamilyOutput first = made;
        ASSERT_EQ(KIVDataAPI::createBRepFamily(parameters, made), 0);
        EXPECT_EQ(made.family, first.family);
        EXPECT_NE(made.importInstance, first.importInstance);
        EXPECT_NEAR(document.getElement(made.symbol)->getGRep()->getVolume(), 48, 1e-9);
    }
}

TEST(KIVOtherElements, ConnectorsLinkOnlyToTheirOwnKind) {
    Window window;
    const ElementId block = window.addBlock();
    GeomRef topFace{block};
    for (const Face& face : window.form(block).getGeometry()->faces())
        if (face.getOutwardNormal().z > 0.99) topFace.faceId = face.getId();
    ElementId connectorOnFace, connectorAtPoint, electricalConnector;
    const auto add = [&](const ZUDConnectorElemParams& parameters, ElementId& made) {
        ASSERT_EQ(KIVDataAPI::addConnectorElemToFamily(&window.document, parameters, &made), 0);
    };
    add({.face = topFace, .domain = ConnectorDomainType::Piping, .systemClassification = 7}, connectorOnFace);
    add({.placement = Trf::translation({5, 0, 0}), .domain = ConnectorDomainType::Piping}, connectorAtPoint);
    add({.domain = ConnectorDomainType::Electrical}, electricalConnector);
    const auto find = [&](ElementId id) { return window.document.getElementAs<ConnectorElem>(id); };
    EXPECT_THAT(find(connectorOnFace)->getPlacement().origin, Near(XYZ{2, 1.5, 2}));
    EXPECT_THAT(find(connectorAtPoint)->getPlacement().origin, Near(XYZ{5, 0, 0}));
    EXPECT_EQ(find(connectorOnFace)->getSystemClassification(), 7);
    ASSERT_EQ(window.document.getElement(block)->setParameterValue(FAMILY_HEIGHT_PARAM, ParamStorage(3.)), 0);
    EXPECT_THAT(find(connectorOnFace)->getPlacement().origin, Near(XYZ{2, 1.5, 3}));
    EXPECT_EQ(KIVDataAPI::linkConnectors(&window.document, connectorOnFace, connectorAtPoint), 0);
    EXPECT_EQ(KIVDataAPI::linkConnectors(&window.document, connectorOnFace, electricalConnector), 5);
    EXPECT_EQ(find(connectorAtPoint)->getLinkedId(), connectorOnFace);
}

}    // namespace
