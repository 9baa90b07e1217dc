// Annotations of a file. Most are on a storey that is 4 m above the site, and #50 places them 10 m along x.
#include "host/document/model/StyleSettings.h"
#include "host/elements/annotation/FilledRegion.h"
#include "host/elements/annotation/TextNote.h"
#include "host/elements/components/FamilyInstance.h"
#include "host/elements/sketch/DBView.h"
#include "host/elements/sketch/DatumPlane.h"
#include "tests/StepText.h"
#include "tests/module/import/products/ProductFile.h"

namespace {

// Fixture that writes an annotation as text of a STEP file and imports it. Tests put it together
// from `annotation`, which supplies the product #100 and four points, and from the items it shows,
// often the text #120 of `textLiteral`. They then look up the resulting elements by GUID, name or
// class, and check that these belong to the plan found by `findPlan`.
class ImportedAnnotations : public ProductFile {
protected:
    // The points #110 to #113 are the corners of a rectangle of 2 x 1 m, which the items of the
    // tests refer to. The placeholders are filled in the order of the text, which differs from
    // that of the parameters: placement, representations, items.
    static std::string annotation(const std::string& items, const std::string& placement = "#50",
                                  const std::string& representations = "#102") {
        return fillIn(R"(
#100=IFCANNOTATION('drawing',$,'Exit',$,$,%,#101);
#101=IFCPRODUCTDEFINITIONSHAPE($,$,(%));
#102=IFCSHAPEREPRESENTATION(#7,'Annotation','Annotation2D',(%));
#110=IFCCARTESIANPOINT((0.,0.));
#111=IFCCARTESIANPOINT((2.,0.));
#112=IFCCARTESIANPOINT((2.,1.));
#113=IFCCARTESIANPOINT((0.,1.));)",
                      placement, representations, items);
    }
    void importAnnotation(const std::string& data) {
        document.reset();
        importProducts(data, "#100");
    }
    // Finds the floor plan of the storey by the name of its level, and returns a default id if
    // there is no such level.
    ElementId findPlan() const {
        for (const Level* level : document->getElements<Level>())
            if (level->getName() == "First floor")
                return findDBViewByLevel(*document, DBView::FloorPlan, level->getId());
        return {};
    }
};

// Needs the point #111 from `annotation`, at x = 2. The direction (0, 1) turns the text, so that
// it runs along y and its letters point to -x.
std::string textLiteral(const std::string& alignment) {
    return fillIn(R"(
#120=IFCTEXTLITERALWITHEXTENT('Lift',#121,.RIGHT.,#123,'%');
#121=IFCAXIS2PLACEMENT2D(#111,#122);
#122=IFCDIRECTION((0.,1.));
#123=IFCPLANAREXTENT(3.,0.5);)",
                  alignment);
}

// The alignment is recognised in upper and lower case. An empty one and the unknown "baseline" are
// both treated like top-left, but only the unknown one causes a warning.
TEST_F(ImportedAnnotations, KeepTheirTextAndPosition) {
    struct Case {
        const char* alignment;
        int alignFlags;
        bool isKnown = true;
    };
    const Case cases[] = {
        {"Bottom-Right", 0x900}, {"TOP-LEFT", 0x240}, {"", 0x240},
        {"middle-left", 0xC0},   {"center", 0x80},    {"baseline", 0x240, false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.alignment);
        importAnnotation(annotation("#120") + textLiteral(c.alignment));
        const auto* const note = dynamic_cast<const TextNote*>(find("drawing"));
        ASSERT_TRUE(note);
        EXPECT_EQ(note->getTextString(), "Lift");
        EXPECT_EQ(note->getName(), "Exit");
        EXPECT_EQ(note->getAlign(), c.alignFlags);
        // The storey's 4 m and the 10 m of #50 are added to the point (2, 0) of the text.
        EXPECT_THAT(note->getTextData().origin * kFoot, Near(XYZ(12, 0, 4)));
        EXPECT_THAT(note->getTextData().x, Near(XYZ(0, 1, 0)));
        EXPECT_THAT(note->getTextData().y, Near(XYZ(-1, 0, 0)));
        // Sizes are those on paper, at 1:100.
        EXPECT_NEAR(note->getTextData().width * kFoot, 0.03, 1e-9);
        EXPECT_NEAR(note->getTextData().height * kFoot, 0.005, 1e-9);
        EXPECT_EQ(note->getOwnerDBViewId(), findPlan());
        EXPECT_EQ(note->getTypeId(), document->getDefaultTypeId(OST_TextNotes));
        EXPECT_THAT(warnings(), ::testing::SizeIs(c.isKnown ? 0 : 1));
    }
}

TEST_F(ImportedAnnotations, ShareTextTypesThatLookTheSame) {
    std::string data = annotation("#130,#131,#132,#133,#134") + R"(
#121=IFCAXIS2PLACEMENT2D(#111,$);
#140=IFCTEXTSTYLEFORDEFINEDFONT(#141,$);
#141=IFCCOLOURRGB($,1.,0.,0.);
#142=IFCTEXTSTYLEFONTMODEL('f',('Courier','Arial'),$,$,$,IFCLENGTHMEASURE(0.35));
#143=IFCTEXTSTYLEFONTMODEL('f',$,$,$,$,IFCLENGTHMEASURE(0.35));)";
    data += "#144=IFCTEXTSTYLEFONTMODEL('f',('Arial'),$,$,$,IFCLENGTHMEASURE(0.25));";
    // The second style equals the first, the fourth has no font, and the last equals the document's own.
    const char* const styles[] = {"$,#140,$,#142", "$,#140,$,#142", "'Red',#140,$,#142", "$,#140,$,#143",
                                  "'Text 2.5 mm',$,$,#144"};
    // `numberRecords` makes the numbers marked with @ distinct for each text, such as #130 to
    // #134, which `annotation` lists as items. Each kind of record starts ten or more after the
    // previous one, so five texts fit without a clash.
    for (int i = 0; i < 5; ++i)
        data += numberRecords(i, fillIn(R"(
@130=IFCTEXTLITERAL('%',#121,.RIGHT.);
@150=IFCSTYLEDITEM(@130,(@160),$);
@160=IFCPRESENTATIONSTYLEASSIGNMENT((@170));
@170=IFCTEXTSTYLE(%);)",
                                        std::to_string(i), styles[i]));
    importAnnotation(data);
    std::vector<TextNote*> notes = document->getElements<TextNote>();
    ASSERT_EQ(notes.size(), 5u);
    // Each text is its own index, so after sorting, notes[i] is the one with styles[i], in
    // whatever order the document lists them.
    std::ranges::sort(notes, {}, [](const TextNote* note) { return note->getTextString().toUtf8(); });
    const auto typeOf = [&](int i) { return document->getElementAs<TextNoteAttributes>(notes[i]->getTypeId()); };
    EXPECT_EQ(typeOf(0)->getStyle().font, "Courier");
    // The letters are 0.35 m high in the model, thus 3.5 mm on paper at 1:100. The font is the
    // first of the two in the list.
    EXPECT_NEAR(typeOf(0)->getStyle().size * kFoot, 0.0035, 1e-9);
    EXPECT_EQ(typeOf(0)->getStyle().color, packColor(255, 0, 0));
    // A style without a name gives its type a name made from its number. As the second style has
    // the same look and no name either, it uses this type too, while "Red" gets a type of its own
    // because of its name.
    EXPECT_EQ(typeOf(0)->getName(), "IfcTextStyle #170");
    EXPECT_EQ(typeOf(1), typeOf(0));
    EXPECT_EQ(typeOf(2)->getName(), "Red");
    for (int i : {3, 4}) EXPECT_EQ(typeOf(i)->getId(), document->getDefaultTypeId(OST_TextNotes));
    // These are the document's own type, the shared one and "Red".
    EXPECT_EQ(document->getElements<TextNoteAttributes>().size(), 3u) << "no incomplete types are left";
}

// In the model, each text is 3 m wide, with letters 0.5 m high. Both share a style.
TEST_F(ImportedAnnotations, HaveThePaperSizeOfTheirScale) {
    struct Case {
        const char* scale;
        double paperScale;    // 0.02 for 1:50
    };
    // The scale may be written as a ratio or as its denominator: 0.02 and 50 both mean 1:50. Zero
    // or no value falls back to 1:100.
    for (const Case& c : {Case{"0.02", 0.02}, {"50.", 0.02}, {"0.", 0.01}, {"$", 0.01}}) {
        SCOPED_TRACE(c.scale);
        std::string data = annotation("#120") + textLiteral("center") +
                           fillIn(R"(
#200=IFCANNOTATION('other',$,$,$,$,#50,#201);
#201=IFCPRODUCTDEFINITIONSHAPE($,$,(#202));
#202=IFCSHAPEREPRESENTATION(#203,'Annotation','Annotation2D',(#204));
#204=IFCTEXTLITERALWITHEXTENT('Other',#121,.RIGHT.,#123,'center');
#203=IFCGEOMETRICREPRESENTATIONSUBCONTEXT('Annotation','Plan',*,*,*,*,#7,%,.PLAN_VIEW.,$);
#210=IFCPRESENTATIONSTYLEASSIGNMENT((#211));
#211=IFCTEXTSTYLE('Note',$,$,#212);
#212=IFCTEXTSTYLEFONTMODEL('f',('Arial'),$,$,$,IFCLENGTHMEASURE(0.5));
#213=IFCSTYLEDITEM(#120,(#210),$);
#214=IFCSTYLEDITEM(#204,(#210),$);)",
                                  c.scale);
        document.reset();
        importProducts(data, "#100,#200");
        // The first annotation is in the context #7 and stays at 1:100, whatever the scale of the
        // other. Although both refer to one style, letters of 0.5 m become 5 mm in the first and
        // 10 mm at 1:50, so one text type isn't enough for them.
        for (const auto& [drawing, paperScale] : {std::pair{"drawing", 0.01}, {"other", c.paperScale}}) {
            const auto* const note = dynamic_cast<const TextNote*>(find(drawing));
            ASSERT_TRUE(note) << drawing;
            EXPECT_NEAR(note->getTextData().width * kFoot, 3 * paperScale, 1e-9);
            EXPECT_NEAR(document->getElementAs<TextNoteAttributes>(note->getTypeId())->getStyle().size * kFoot,
                        0.5 * paperScale, 1e-9);
        }
    }
}

// The text runs along the y axis of its symbol and measures 3 x 0.5 m.
TEST_F(ImportedAnnotations, StayReadableInScaledOrMirroredSymbols) {
    struct Case {
        const char* name;
        const char* transformation;
        double scale;
        XYZ along, up;
        int alignFlags;
    };
    // A mirrored text would be unreadable, so its directions are kept and its alignment is swapped
    // instead. Mirroring x turns the letters' up direction, -x, around, so top becomes bottom.
    // Mirroring y reverses the direction of writing, so left becomes right. In both cases the text
    // covers the same area as its mirror image would.
    const Case cases[] = {
        {"as it is", "$,$,#5,$,$", 1, {0, 1, 0}, {-1, 0, 0}, kAlignLeft | kAlignTop},
        {"larger", "$,$,#5,2.,$", 2, {0, 1, 0}, {-1, 0, 0}, kAlignLeft | kAlignTop},
        {"left and right mirrored", "#144,#145,#5,$,$", 1, {0, 1, 0}, {-1, 0, 0}, kAlignLeft | kAlignBottom},
        {"up and down mirrored", "#150,#151,#5,$,$", 1, {0, 1, 0}, {-1, 0, 0}, kAlignRight | kAlignTop},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        importAnnotation(annotation("#140") + textLiteral("top-left") +
                         fillIn(R"(
#140=IFCMAPPEDITEM(#141,#142);
#141=IFCREPRESENTATIONMAP(#4,#143);
#143=IFCSHAPEREPRESENTATION(#7,'Annotation','Annotation2D',(#120));
#144=IFCDIRECTION((-1.,0.,0.));
#145=IFCDIRECTION((0.,1.,0.));
#150=IFCDIRECTION((1.,0.,0.));
#151=IFCDIRECTION((0.,-1.,0.));
#146=IFCSTYLEDITEM(#120,(#147),$);
#147=IFCPRESENTATIONSTYLEASSIGNMENT((#148));
#148=IFCTEXTSTYLE('Note',$,$,#149);
#149=IFCTEXTSTYLEFONTMODEL('f',('Arial'),$,$,$,IFCLENGTHMEASURE(0.5));
#142=IFCCARTESIANTRANSFORMATIONOPERATOR3D(%);)",
                                c.transformation));
        const auto* const note = dynamic_cast<const TextNote*>(find("drawing"));
        ASSERT_TRUE(note);
        EXPECT_THAT(note->getTextData().x, Near(c.along));
        EXPECT_THAT(note->getTextData().y, Near(c.up));
        EXPECT_EQ(note->getAlign(), c.alignFlags);
        EXPECT_NEAR(note->getTextData().width * kFoot, 0.03 * c.scale, 1e-9);
        EXPECT_NEAR(document->getElementAs<TextNoteAttributes>(note->getTypeId())->getStyle().size * kFoot,
                    0.005 * c.scale, 1e-9);
    }
}

TEST_F(ImportedAnnotations, DrawLinesInThePlan) {
    // The polyline gives two lines and the circle a third curve.
    const std::string data =
        "#120=IFCPOLYLINE((#110,#111,#112));#121=IFCCIRCLE(#122,0.5);#122=IFCAXIS2PLACEMENT2D(#112,$);";
    struct Case {
        const char* name;
        const char* placement;
        int extraPlanes;    // sketch planes besides the one of the plan
        XYZ corner;
    };
    // The corner is the point (2, 1) of the polyline. The placement #130 is 2 m above the storey,
    // at 4 + 2 = 6. With #131, the drawing's y axis points upwards, so the corner is at y = 0 and
    // z = 4 + 1 = 5.
    const Case cases[] = {
        {"on the storey", "#50", 0, {12, 1, 4}},
        {"above it", "#130", 1, {2, 1, 6}},
        {"on a wall", "#131", 1, {2, 0, 5}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        importAnnotation(annotation("#120,#121", c.placement) + data + R"(
#130=IFCLOCALPLACEMENT(#31,#132);
#132=IFCAXIS2PLACEMENT3D(#133,$,$);
#133=IFCCARTESIANPOINT((0.,0.,2.));
#131=IFCLOCALPLACEMENT(#31,#134);
#134=IFCAXIS2PLACEMENT3D(#5,#135,#136);
#135=IFCDIRECTION((0.,-1.,0.));
#136=IFCDIRECTION((1.,0.,0.));)");
        const std::vector<CurveElem*> curves = document->getElements<CurveElem>();
        ASSERT_EQ(curves.size(), 3u);
        std::set<ElementId> extraPlanes;
        int corners = 0;
        for (const CurveElem* curve : curves) {
            EXPECT_EQ(curve->getOwnerDBViewId(), findPlan());
            EXPECT_EQ(curve->getName(), "Exit");
            // Only the second line ends in the corner. The first ends 1 m from it, and the circle
            // runs around it at a distance of 0.5 m.
            if (areNear(curve->getCurve()->getEnd(1) * kFoot, c.corner)) ++corners;
            // The plan's own sketch plane has an owner, so a plane without one was made for the
            // annotation. The set counts it once, even if all three curves lie in it.
            if (!document->getElementAs<SketchPlane>(curve->getSketchPlaneId())->getPlaneOwnerId().isValid())
                extraPlanes.insert(curve->getSketchPlaneId());
        }
        EXPECT_EQ(extraPlanes.size(), static_cast<std::size_t>(c.extraPlanes));
        EXPECT_EQ(corners, 1);
        // The GUID of the annotation must be found on one of its curves.
        EXPECT_THAT(curves, ::testing::Contains(find("drawing")));
    }
}

// Annotations such as a north arrow don't add a storey to the building.
TEST_F(ImportedAnnotations, OfTheSiteAppearOnTheLowestFloor) {
    // The solid, the text, the area and the line each become an element of their own. The
    // annotation belongs to the site by #140, and the attic is there so that the lowest of several
    // storeys has to be chosen.
    document.reset();
    importProducts(annotation("#60,#120,#130,#131", "#11") + textLiteral("center") + R"(
#130=IFCANNOTATIONFILLAREA(#132,$);
#131=IFCPOLYLINE((#110,#112));
#132=IFCPOLYLINE((#110,#111,#112,#113,#110));
#140=IFCRELCONTAINEDINSPATIALSTRUCTURE('r5',$,$,$,(#100),#10);
#150=IFCBUILDINGSTOREY('attic',$,'Attic',$,$,#151,$,$,.ELEMENT.,$);
#151=IFCLOCALPLACEMENT(#31,#22);
#152=IFCRELAGGREGATES('r6',$,$,$,#20,(#150));)",
                   "");
    EXPECT_EQ(document->getElements<Level>().size(), 2u);
    int parts = 0;
    for (const Element* element : document->getElements<Element>()) {
        // Types and families bear the name of the annotation too, but aren't parts of the drawing.
        if (element->getName() != "Exit" || dynamic_cast<const ElementType*>(element) ||
            dynamic_cast<const Family*>(element))
            continue;
        ++parts;
        EXPECT_EQ(element->getOwnerDBViewId(), findPlan());
        EXPECT_FALSE(element->findLevelId().isValid());
        if (const auto* curve = dynamic_cast<const CurveElem*>(element)) {
            // The line appears in the plan of the storey but stays at the height of the site, 4 m
            // below it.
            EXPECT_NEAR(document->getElementAs<SketchPlane>(curve->getSketchPlaneId())->getPlane().getOrigin().z, 0,
                        1e-9);
        }
    }
    EXPECT_EQ(parts, 4);
}

// Nothing relates the annotation to the site or a storey here, and it still has to be imported.
TEST_F(ImportedAnnotations, AreImportedWithoutAStorey) {
    document.reset();
    importProducts(annotation("#120") + textLiteral("center"), "");
    EXPECT_TRUE(find("drawing"));
}

TEST_F(ImportedAnnotations, FillAreasAroundTheirHoles) {
    // The outline starts with a side along y, unlike those of the other tests. If the sketch took
    // its x axis from the first side, the hatch would be turned by 90°.
    importAnnotation(annotation("#120") + R"(
#120=IFCANNOTATIONFILLAREA(#121,(#122));
#121=IFCPOLYLINE((#110,#113,#112,#111,#110));
#122=IFCCIRCLE(#123,0.25);
#123=IFCAXIS2PLACEMENT2D(#124,$);
#124=IFCCARTESIANPOINT((1.,0.5));)");
    const auto* const region = dynamic_cast<const FilledRegion*>(find("drawing"));
    ASSERT_TRUE(region);
    // The rectangle has 2 m², and the hole with a radius of 0.25 m takes π / 16 = 0.2 of it. The
    // region's area is in square feet, hence the factor is applied twice.
    EXPECT_NEAR(region->getGeometry()->getArea() * kFoot * kFoot, 2 - kPi / 16, 1e-3);
    EXPECT_THAT(document->getElementAs<Sketch>(region->getSketchId())->getPlane().getXVec(), Near(XYZ(1, 0, 0)))
        << "hatches are horizontal, whichever side the outline begins with";
    EXPECT_EQ(region->getFillPatternId(), document->getStyleSettings()->getSolidFillPatternId());
    EXPECT_EQ(region->getOwnerDBViewId(), findPlan());
    EXPECT_THAT(warnings(), ::testing::IsEmpty());
}

// A mapped set of two lines, of which the second has a style of its own, and a hatched area.
TEST_F(ImportedAnnotations, HaveTheirStyles) {
    // The style of the set applies to the line without a style, so the first line is red, while
    // the second keeps its own blue. The hatch takes its colour from the curve style of its lines,
    // #136, and its pattern the name of the fill style.
    importAnnotation(annotation("#120,#140") + R"(
#120=IFCMAPPEDITEM(#121,#122);
#121=IFCREPRESENTATIONMAP(#4,#123);
#122=IFCCARTESIANTRANSFORMATIONOPERATOR3D($,$,#5,$,$);
#123=IFCSHAPEREPRESENTATION(#7,'Annotation','GeometricCurveSet',(#124));
#124=IFCGEOMETRICCURVESET((#125,#126));
#125=IFCPOLYLINE((#110,#111));
#126=IFCPOLYLINE((#111,#112));
#130=IFCSTYLEDITEM(#124,(#131),$);
#131=IFCPRESENTATIONSTYLEASSIGNMENT((#132));
#132=IFCCURVESTYLE('Red',$,$,#133);
#133=IFCCOLOURRGB($,1.,0.,0.);
#134=IFCSTYLEDITEM(#126,(#135),$);
#135=IFCPRESENTATIONSTYLEASSIGNMENT((#136));
#136=IFCCURVESTYLE('Blue',$,$,#137);
#137=IFCCOLOURRGB($,0.,0.,1.);
#140=IFCANNOTATIONFILLAREA(#141,$);
#141=IFCPOLYLINE((#110,#111,#112,#113,#110));
#142=IFCSTYLEDITEM(#140,(#143),$);
#143=IFCPRESENTATIONSTYLEASSIGNMENT((#144));
#144=IFCFILLAREASTYLE('Hatch',(#145));
#145=IFCFILLAREASTYLEHATCHING(#136,IFCPOSITIVELENGTHMEASURE(0.1),$,$,0.);)");
    const StyleSettings& styles = *document->getStyleSettings();
    std::map<double, PackedColor> colors;    // by the y coordinate of each line's end
    for (const CurveElem* curve : document->getElements<CurveElem>()) {
        if (curve->getSketchAny().isValid()) continue;    // the outline of the area
        const GStyleElem* const style = styles.getCategoryTable()->getGStyle(curve->getGStyleId());
        // Rounding makes the keys exactly 0 and 1, so that they can be compared without a
        // tolerance.
        colors[std::round(curve->getCurve()->getEnd(1).y * kFoot)] = style ? style->get().color : kNoColor;
    }
    EXPECT_THAT(colors,
                ::testing::ElementsAre(std::pair(0., packColor(255, 0, 0)), std::pair(1., packColor(0, 0, 255))));
    const std::vector<FilledRegion*> regions = document->getElements<FilledRegion>();
    ASSERT_EQ(regions.size(), 1u);
    EXPECT_EQ(styles.getFillPatternTable()->get(regions[0]->getFillPatternId())->name, "Hatch");
    EXPECT_EQ(document->getElementAs<FilledRegionType>(regions[0]->getTypeId())->getColor(), packColor(0, 0, 255));
    EXPECT_THAT(warnings(), ::testing::IsEmpty());
}

// An annotation with a text and a solid of 4 x 0.2 x 2.5 m.
TEST_F(ImportedAnnotations, KeepOtherShapesInAFamily) {
    importAnnotation(annotation("#60,#120") + textLiteral("center"));
    const auto* const instance = dynamic_cast<const FamilyInstance*>(find("drawing"));
    ASSERT_TRUE(instance);
    EXPECT_EQ(instance->getCategoryId(), OST_GenericAnnotation);
    EXPECT_EQ(instance->getOwnerDBViewId(), findPlan());
    // The family is centred on the middle of the solid, at (2, 0.1, 1.25), to which the 10 m of
    // #50 and the 4 m of the storey are added. Therefore the symbol's box begins at minus half the
    // size, and the instance's box where the solid was in the file.
    EXPECT_THAT(instance->getInstanceOrigin() * kFoot, Near(XYZ(12, 0.1, 5.25)));
    EXPECT_THAT(measure(*instance).box.min, Near(XYZ(10, 0, 4)));
    EXPECT_THAT(measure(*instance->getSymbol()).box.min, Near(XYZ(-2, -0.1, -1.25)));
    // The text isn't drawn into the family but remains a note of its own.
    EXPECT_EQ(document->getElements<TextNote>().size(), 1u);
}

TEST_F(ImportedAnnotations, LoseNothingWithoutAWarning) {
    struct Case {
        const char* name;
        std::string items, data;
        std::size_t texts;
        const char* warning;
    };
    // In most cases the text #120 comes with the faulty item and has to survive it, and the
    // warning names that item. If an empty text is all there is, nothing remains to be shown, and
    // the annotation itself is named. For the crossed area, "#13" matches both the area #130 and
    // its outline #131.
    const Case cases[] = {
        {"an open area", "#120,#130", "#130=IFCANNOTATIONFILLAREA(#131,$);#131=IFCPOLYLINE((#110,#111,#112));", 1,
         "#130"},
        {"no area at all", "#120,#130", "#130=IFCANNOTATIONFILLAREA($,$);", 1, "#130"},
        {"a crossed area", "#120,#130",
         "#130=IFCANNOTATIONFILLAREA(#131,$);#131=IFCPOLYLINE((#110,#112,#111,#113,#110));", 1, "#13"},
        {"a symbol", "#120,#130", "#130=IFCDEFINEDSYMBOL($,$);", 1, "#130"},
        {"a text on nothing", "#120,#130", "#130=IFCTEXTLITERAL('Lift',$,.RIGHT.);", 1, "#130"},
        {"a text of nothing", "#130", "#130=IFCTEXTLITERAL('',#121,.RIGHT.);", 0, "#100"},
        {"a line of nothing", "#120,#130", "#130=IFCPOLYLINE((#110,#110));", 1, "#130"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        importAnnotation(annotation(c.items) + textLiteral("center") + c.data);
        EXPECT_EQ(document->getElements<TextNote>().size(), c.texts);
        EXPECT_THAT(warnings(), ::testing::Contains(::testing::HasSubstr(c.warning)));
    }
    // Two representations show the same text, as for two scales. Importing both would draw it
    // twice, so only one is used, and the warning names the annotation.
    importAnnotation(annotation("#120", "#50", "#130,#102") + textLiteral("center") +
                     "#130=IFCSHAPEREPRESENTATION(#7,'Other scale','Annotation2D',(#120));");
    EXPECT_EQ(document->getElements<TextNote>().size(), 1u);
    EXPECT_THAT(warnings(), ::testing::ElementsAre(::testing::EndsWith(": #100")));
}

}    // namespace
