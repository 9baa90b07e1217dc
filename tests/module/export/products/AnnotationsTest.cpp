// Texts, lines and filled regions of views, written as annotations.
#include "ExporterIFCUtils.h"
#include "IFCPlacementSetter.h"
#include "IFCProductWrapper.h"
#include "host/document/model/BuiltInCategories.h"
#include "host/document/model/StyleSettings.h"
#include "host/elements/annotation/FilledRegion.h"
#include "host/elements/annotation/TextNote.h"
#include "host/elements/sketch/DatumPlane.h"
#include "host/geometry/curves/Surface.h"
#include "module/common/GeometricEntities.h"
#include "module/common/NamedAttributes.h"
#include "tests/SimpleGeometry.h"
#include "tests/module/common/Near.h"
#include "tests/module/export/session/OpenExport.h"
#include "tests/module/toolkit/ConstructorTrial.h"

namespace {

class Annotations : public OpenExport {
protected:
    Annotations() {
        session.setLinearScale(1);
        session.set2DContextHandle(file.createInstance("IfcGeometricRepresentationContext"));
        session.setOwnerHistoryHandle(file.createInstance("IfcOwnerHistory"));
        session.storeys.add(level, {});
        storey().elevation = 10;
        storey().placement = file.createLocalPlacement({}, file.createAxis2Placement3D({0, 0, 10}));
    }

    IFCLevelInfo& storey() { return *session.storeys.find(level); }
    const TextNote& addNote(const AString& text, const TextData& data = {}, int align = kAlignDefault) {
        TextNote& note = document.add(std::make_unique<TextNote>(kNoElement, type, text, data, align));
        note.setAssocLevelId(level);
        return note;
    }
    // Writes the text, and returns its annotation. Returns an empty handle if the export fails.
    static IFCAnyHandle write(ExporterIFC& exporter, const TextNote& note) {
        const auto wrapper = IFCAPIProductWrapper::create(&exporter, true);
        return ExporterIFCUtils::exportTextNoteElement(exporter, &note, wrapper.get()) ? IFCAnyHandle()
                                                                                       : wrapper->getAnElement();
    }
    IFCAnyHandle write(const TextNote& note) { return write(exporter, note); }

    static IFCAnyHandle itemOf(const IFCAnyHandle& annotation) {
        return *getItems(getRepresentations(annotation).at(0)).begin();
    }

    const ElementId level = document.add(std::make_unique<Level>("Level", 10)).getId();
    const ElementId type =
        document.add(std::make_unique<TextNoteAttributes>("Small", TextStyle{.font = "Arial", .size = 0.01})).getId();
    IFCTransaction transaction{file};
};

TEST_F(Annotations, KeepTextPositionAndAlignment) {
    const TextData unrotated{{5, 6, 10}, kX, kY, 0.1, 0.02}, rotated{{5, 6, 10}, -kX, -kY, 0.1, 0.02};
    // clang-format off
    struct Case { const char* name; TextData data; int align; const char* boxAlignment; XYZ origin; };
    const Case cases[] = {
        {"by its corner",     unrotated, kAlignLeft | kAlignTop,     "top-left",      {5, 6, 0}},
        {"by its middle",     unrotated, 0,                          "center",        {5, 6, 0}},
        {"by its right side", unrotated, kAlignRight,                "middle-right",  {5, 6, 0}},
        {"by its lower side", unrotated, kAlignBottom,               "bottom-middle", {5, 6, 0}},
        {"upside down",       rotated,   kAlignRight | kAlignBottom, "bottom-right",  {15, 4, 0}},
        {"upside down, left", rotated,   kAlignLeft | kAlignTop,     "top-left",      {-5, 8, 0}},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        const IFCAnyHandle annotation = write(addNote("Lift", c.data, c.align));
        ASSERT_TRUE(annotation.hasValue());
        EXPECT_TRUE(storey().relatedElements.contains(annotation));
        EXPECT_EQ(getPlacementRelTo(getObjectPlacement(annotation)), storey().placement);
        EXPECT_EQ(annotation.get("OwnerHistory"), session.getOwnerHistoryHnd());
        EXPECT_EQ(getRepresentationTypeLabel(getRepresentations(annotation).at(0)), "Annotation2D");

        const IFCAnyHandle text = itemOf(annotation), placement = text.get("Placement");
        EXPECT_EQ(text.getString("Literal"), "Lift");
        EXPECT_EQ(text.getString("BoxAlignment"), c.boxAlignment);
        EXPECT_EQ(recordOf(text.get("Extent")), "IFCPLANAREXTENT(10.,2.)");
        EXPECT_THAT(getCartesianPointXYZ(placement.get("Location")), Near(c.origin));
        EXPECT_FALSE(placement.get("RefDirection").hasValue()) << "the text runs along the x axis";
    }
    EXPECT_EQ(count(IFCEntityType::IfcTextStyle), 1) << "all texts share it";
    EXPECT_EQ(count(IFCEntityType::IfcStyledItem), 6);
}

// Upside-down texts are only rotated by 180 degrees if they are horizontal and have an extent. Here the first text is
// vertical and faces north. The second has no extent.
TEST_F(Annotations, DontRotateVerticalTextsOrTextsWithoutExtent) {
    for (const double width : {0.1, 0.}) {
        const IFCAnyHandle annotation =
            write(addNote("Lift", {{5, 6, 10}, -kX, width > 0 ? kUp : -kY, width, width / 5}));
        ASSERT_TRUE(annotation.hasValue());
        const IFCAnyHandle text = itemOf(annotation), placement = text.get("Placement");
        EXPECT_EQ(text.isType(IFCEntityType::IfcTextLiteralWithExtent), width > 0);
        EXPECT_EQ(recordOf(placement.get("RefDirection")), "IFCDIRECTION((-1.,0.,0.))");
        EXPECT_THAT(getCartesianPointXYZ(placement.get("Location")), Near(XYZ(5, 6, 0)));
    }
}

// The host has no graphics for texts, so exporters that pass the graphics of each element pass null here.
TEST_F(Annotations, TextsNeedNoGraphics) {
    const TextNote& note = addNote("Lift");
    const auto wrapper = IFCAPIProductWrapper::create(&exporter, true);
    ASSERT_EQ(
        ExporterIFCUtils::exportTextNoteElement(exporter.getCurrentExporter(), &note, note.getGRep(), wrapper.get()),
        0);
    EXPECT_EQ(itemOf(wrapper->getAnElement()).getString("Literal"), "Lift");
}

TEST_F(Annotations, AreOmittedWithoutTextOrType) {
    const TextNote& typeless = document.add(std::make_unique<TextNote>(kNoElement, kNoElement, "Lift", TextData()));
    const int before = count(IFCEntityType::IfcRepresentationItem);
    for (const TextNote* note : {&addNote(""), &typeless}) EXPECT_FALSE(write(*note).hasValue());
    EXPECT_EQ(count(IFCEntityType::IfcRepresentationItem), before);
}

// A representation needs a context.
TEST_F(Annotations, NeedA2DContext) {
    const TextNote& note = addNote("Lift");
    const auto setter = IFCAPIPlacementSetter::create(&exporter, &note);
    const IFCAnyHandle curve = file.createInstance("IfcGeometricSet");
    const auto annotate = [&](const IFCAnyHandle& item) {
        return ExporterIFCUtils::createCurveAnnotation(exporter, &note, OST_Lines, note.getId(), {}, {}, setter.get(),
                                                       setter->getPlacement(), item);
    };
    EXPECT_THROW(annotate({}), InternalException);
    session.set2DContextHandle({});
    EXPECT_THROW(annotate(curve), InternalException);
    EXPECT_FALSE(write(note).hasValue());
    ExporterIFC ifc2x2Exporter(InterfaceFileType{8}, &document);
    ifc2x2Exporter.setFileOwner(file);
    ifc2x2Exporter.set2DContextHandle(file.createInstance("IfcGeometricRepresentationContext"));
    EXPECT_FALSE(write(ifc2x2Exporter, note).hasValue()) << "IFC2x2 has other entities for texts";
    EXPECT_EQ(count(IFCEntityType::IfcAnnotation), 0);
    EXPECT_TRUE(session.curveAnnotations.empty() && storey().relatedElements.empty());
}

// A square with a hole, and a second square beside it.
TEST_F(Annotations, FilledRegionsKeepTheirHoles) {
    const auto square = [](double x, double size) {
        return CurveLoop::polygon({{x, 0, 10}, {x + size, 0, 10}, {x + size, size, 10}, {x, size, 10}});
    };
    const auto addRegion = [&](const std::vector<CurveLoop>& loops) -> const FilledRegion& {
        const ElementId pattern = document.getStyleSettings()->getSolidFillPatternId();
        const ElementId fill = document.add(std::make_unique<FilledRegionType>(pattern, 0xFF)).getId();
        FilledRegion& region = document.add(
            std::make_unique<FilledRegion>(kNoElement, fill, createSketchForCurveLoops(document, loops)->getId()));
        region.setAssocLevelId(level);
        return region;
    };
    CurveLoop hole = square(1, 1);
    hole.move({0, 1, 0});
    IFCAPIProductWrapper wrapper(session, true);
    ASSERT_EQ(
        ExporterIFCUtils::exportFilledRegionElement(exporter, &addRegion({square(0, 4), square(6, 2), hole}), &wrapper),
        0);
    std::vector<std::size_t> holeCounts;
    for (const IFCAnyHandle& annotation : wrapper.getElements()) {
        std::set<IFCAnyHandle> inner;
        itemOf(annotation).get("InnerBoundaries", inner);
        holeCounts.push_back(inner.size());
    }
    EXPECT_THAT(holeCounts, ::testing::ElementsAre(1, 0));
    EXPECT_EQ(storey().relatedElements, wrapper.getElements());

    CurveLoop open = square(0, 4);
    open.removeCurveFromLoop(3);
    EXPECT_NE(ExporterIFCUtils::exportFilledRegionElement(exporter, &addRegion({open}), &wrapper), 0);
    EXPECT_EQ(wrapper.getElements().size(), 2u);
}

TEST_F(Annotations, CurvesArePlacedInTheirPlane) {
    const Element& element = addNote("a line");
    const Plane horizontal(kX, kY, kUp, {1, 2, 10}), vertical(kY, kUp, kX, {1, 2, 13});
    const ExportSession::CurveAnnotationKey key(element.getId(), {});
    struct Case {
        const char* name;
        Plane plane;
        XYZ origin;
    };
    IFCAnyHandle lastAnnotation;
    for (const Case& c : {Case{"level", horizontal, {1, 2, 0}}, {"upright", vertical, {1, 2, 3}}}) {
        SCOPED_TRACE(c.name);
        IFCAPIPlacementSetter setter(session, element, {});
        const IFCAnyHandle curve = file.createInstance("IfcGeometricSet");
        lastAnnotation = ExporterIFCUtils::createCurveAnnotation(exporter, &element, OST_Lines, key.first, c.plane,
                                                                 key.second, &setter, setter.getPlacement(), curve);
        EXPECT_EQ(itemOf(lastAnnotation), curve);
        EXPECT_EQ(getObjectPlacement(lastAnnotation), setter.getPlacement());
        EXPECT_THAT(getCartesianPointXYZ(getRelativePlacement(setter.getPlacement()).get("Location")), Near(c.origin));
    }
    EXPECT_EQ(storey().relatedElements.size(), 2u);
    EXPECT_EQ(session.curveAnnotations[key], lastAnnotation);
}

// Curves can only be added to an annotation that consists of a single set of curves.
TEST_F(Annotations, AddCurvesToTheirSet) {
    const Element& element = addNote("a line");
    const auto annotate = [&](const IFCAnyHandle& item) {
        IFCAPIPlacementSetter setter(session, element, {});
        return ExporterIFCUtils::createCurveAnnotation(exporter, &element, OST_Lines, element.getId(), {}, {}, &setter,
                                                       setter.getPlacement(), item);
    };
    const IFCAnyHandle first = file.createInstance("IfcPolyline"), second = file.createInstance("IfcPolyline");
    const IFCAnyHandle drawing = annotate(file.createGeometricCurveSet({first}));
    for (const IFCAnyHandle& curve : {second, second})
        EXPECT_EQ(ExporterIFCUtils::addCurveToAnnotation(drawing, curve), 0);
    EXPECT_EQ(getElements(itemOf(drawing)), (std::set<IFCAnyHandle>{first, second}));

    const IFCAnyHandle text = annotate(file.createInstance("IfcTextLiteral"));
    EXPECT_NE(ExporterIFCUtils::addCurveToAnnotation(text, second), 0);
    EXPECT_NE(ExporterIFCUtils::addCurveToAnnotation(file.createInstance("IfcAnnotation"), second), 0);
}

}    // namespace
