// Materials, line styles and fill patterns of the host, written as styles.
#include "IFCHandleOrValue.h"
#include "host/document/model/BuiltInCategories.h"
#include "host/document/model/StyleSettings.h"
#include "module/export/styles/ItemStyles.h"
#include "module/toolkit/IFCInverseManager.h"
#include "tests/module/export/session/OpenExport.h"
#include "tests/module/toolkit/ConstructorTrial.h"

namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

// The base class supplies the document, session, file, exporter and recorder. Tests add settings
// to the document, ask the session or file for a style and compare the records that were written.
class Styles : public OpenExport {
protected:
    // With a scale of 1, lengths from the document reach the file unchanged, so the expected
    // numbers below can be compared with the input directly.
    Styles() { session.setLinearScale(1); }

    std::vector<IFCAnyHandle> findAll(IFCEntityType type) const {
        std::vector<IFCAnyHandle> found;
        file.getEDMModel().getEntityList(type, found, IFCSubtypes::Include);
        return found;
    }
    // Returns the records of a list without entity names, such as "(0.5,0.25) (0.,0.25)".
    static std::string describeAll(const IFCAnyHandle& entity, const char* listAttribute) {
        std::vector<IFCAnyHandle> members;
        entity.get(listAttribute, members);
        std::string text;
        for (const IFCAnyHandle& member : members) {
            const std::string record = recordOf(member);
            // Cuts off everything before the first parenthesis, so a record such as
            // "IFCCOLOURRGB($,0.,1.,0.)" becomes "($,0.,1.,0.)". A record without a parenthesis
            // would make substr throw.
            text += (text.empty() ? "" : " ") + record.substr(record.find('('));
        }
        return text;
    }

    StyleSettings& settings = *document.getStyleSettingsForWrite();
    // Stays open for the whole test, because the tests write entities. As the last member it is
    // also the first to be destroyed, while the file in the base class still exists.
    IFCTransaction transaction{file};
};

// --- materials -------------------------------------------------------------------------------------------------------

TEST_F(Styles, MaterialsBecomeSurfaceStyles) {
    const ElementId glass = settings.getMaterialTableForWrite()->add(
        {.name = "Glass", .color = packColor(255, 51, 0), .transparency = 0.5, .smoothness = 64, .shininess = 32});
    const IFCAnyHandle style = session.getOrCreateMaterialStyle(glass);
    // The second request must return the same entity, otherwise each element with this material
    // would add another style to the file.
    EXPECT_EQ(session.getOrCreateMaterialStyle(glass), style);
    const IFCAnyHandle rendering = findAll(IFCEntityType::IfcSurfaceStyleRendering).at(0);
    EXPECT_EQ(recordOf(style), "IFCSURFACESTYLE('Glass',.BOTH.,(" + numberOf(rendering) + "))");
    EXPECT_EQ(recordOf(rendering),
              "IFCSURFACESTYLERENDERING(" + numberOf(rendering.get("SurfaceColour")) +
                  ",0.5,$,$,$,$,IFCNORMALISEDRATIOMEASURE(0.5),IFCSPECULAREXPONENT(32.),.NOTDEFINED.)");
    // Colour channels are written as fractions of 255, so 51 becomes 0.2.
    EXPECT_EQ(recordOf(rendering.get("SurfaceColour")), "IFCCOLOURRGB($,1.,0.2,0.)");
    // An id that is not in the table and the id for no element both give an empty handle, not an
    // exception.
    EXPECT_FALSE(session.getOrCreateMaterialStyle(ElementId(4711)).hasValue());
    EXPECT_FALSE(session.getOrCreateMaterialStyle(kNoElement).hasValue());
}

// The session remembers the styles it has written. A rollback removes the entities, so a
// remembered handle must not be returned afterwards.
TEST_F(Styles, AreWrittenAgainAfterARollback) {
    const ElementId brick = settings.getMaterialTableForWrite()->add({.name = "Brick"});
    {
        // Ends without a commit, which undoes the style created inside the block.
        const IFCTransaction uncommitted(file);
        EXPECT_TRUE(session.getOrCreateMaterialStyle(brick).hasValue());
    }
    EXPECT_EQ(count(IFCEntityType::IfcSurfaceStyle), 0);
    // Asks the same session for the same material, so this fails if the session returns the handle
    // from before the rollback.
    EXPECT_TRUE(session.getOrCreateMaterialStyle(brick).isTypeOf("IfcSurfaceStyle"));
}

TEST_F(Styles, MaterialsAreAssociatedWithTheirStyleOnce) {
    const ElementId solidFill = settings.getSolidFillPatternId();
    const ElementId plain = settings.getMaterialTableForWrite()->add({.name = "Plain"});
    const ElementId withCutPattern =
        settings.getMaterialTableForWrite()->add({.name = "Cut", .cutPatternId = solidFill});
    struct Case {
        ElementId material;
        int fileType;
        const char* type;    // of the representation, or null if there is none
    };
    // The cut pattern shows up in the representation type for file type 10, but not for 21, and
    // type 8 gets no representation at all. The material without a cut pattern shows that
    // "Material" is also possible for type 10.
    for (const Case& c : {Case{plain, 10, "Material"},
                          {withCutPattern, 10, "Material and Cut Pattern"},
                          {withCutPattern, 21, "Material"},
                          {withCutPattern, 8, nullptr}}) {
        SCOPED_TRACE(c.fileType);
        // A session has one file type, so each case needs its own. The transaction is declared
        // after the session and therefore ends before it.
        ExportSession otherSession(InterfaceFileType{c.fileType}, &document);
        otherSession.getFileOwner() = file;
        IFCTransaction otherTransaction(otherSession.getFileOwner());
        const IFCAnyHandle material = otherSession.getFileOwner().createMaterial("Some");
        // The second call must find the existing association. If it added another one, the count
        // below would be 2.
        for (int call = 0; call < 2; ++call) otherSession.associateMaterialAndStyle(c.material, material);
        std::set<IFCAnyHandle> definitions;
        // The material does not refer to its definition itself. The reference runs from the
        // definition to the material, so it has to be looked up backwards.
        getIFCInverseManager().getInverse(material, "HasRepresentation", definitions);
        // An assertion rather than an expectation, because the code below dereferences the first
        // element of the set.
        ASSERT_EQ(definitions.size(), c.type ? 1u : 0u);
        if (!c.type) continue;
        std::vector<IFCAnyHandle> representations;
        definitions.begin()->get("Representations", representations);
        EXPECT_EQ(representations.at(0).getString("RepresentationIdentifier"), "Style");
        EXPECT_EQ(representations.at(0).getString("RepresentationType"), c.type);
    }
}

// --- lines -----------------------------------------------------------------------------------------------------------

TEST_F(Styles, LinesAreDashedIfTheFileSupportsIt) {
    using enum LineSeg::Kind;
    CategoryTableInterface& categories = *settings.getCategoryTableForWrite();
    // `expected` is either the list of dash and gap lengths or, for a predefined font, its name.
    struct Case {
        const char* name;
        std::vector<LineSeg> segments;
        std::string expected;
        int warnings;
    };
    // Written lengths are 100 times those of the pattern, and a dot has length 0 whatever its
    // segment says, here 9. Dashes with a zero gap between them are merged, also across the end of
    // the pattern: 0.125 + 0.5 + 0.25 = 0.875 gives 87.5. If no gap remains, the line is
    // continuous. Patterns that do not alternate between dash and gap, starting with a dash and
    // ending with a gap, fall back to continuous with a warning.
    const Case cases[] = {
        {"dash and dot", {{Dash, 0.5}, {Space, 0.25}, {Dot, 9}, {Space, 0.25}}, "(50.,25.) (0.,25.)", 0},
        {"continuous", {}, "continuous", 0},
        {"dashes that touch",
         {{Dash, 0.5}, {Space, 0}, {Dash, 0.25}, {Space, 0.25}, {Dash, 0.125}, {Space, 0}},
         "(87.5,25.)",
         0},
        {"no gaps", {{Dash, 0.5}, {Space, 0}}, "continuous", 0},
        // IFC has a predefined name for this pattern.
        {"dashed", {{Dash, 4. / 1000 * kFeetPerMetre}, {Space, 1. / 1000 * kFeetPerMetre}}, "dashed", 0},
        {"dotted", {{Dash, 0.5}, {Space, 0.25}}, "(50.,25.)", 0},    // IFC's "dotted" has equal dashes and gaps
        {"an odd number", {{Dash, 0.5}, {Space, 0.25}, {Dash, 0.5}}, "continuous", 1},
        {"a gap first", {{Space, 0.25}, {Dash, 0.5}}, "continuous", 1},
        {"no gap", {{Dash, 0.5}, {Dash, 0.5}}, "continuous", 1},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        // The recorder is shared by all cases, so it is emptied to count the warnings of this one
        // alone.
        recorder.clear();
        const ElementId pattern = settings.getLinePatternTableForWrite()->add({c.name, c.segments});
        const ElementId style = categories.setGStyle(OST_Walls, GStyleKind::Projection,
                                                     {.color = packColor(0, 255, 0), .linePatternId = pattern});
        ExportSession otherSession({}, &document);    // has no cached styles
        otherSession.getFileOwner() = file;
        IFCTransaction otherTransaction(otherSession.getFileOwner());
        const IFCAnyHandle curveStyle = otherSession.getOrCreateGStyle(style);
        const IFCAnyHandle font = curveStyle.get("CurveFont");
        // Only a font of this type has a pattern list; the others are known by name. Both branches
        // compare with the same text, so a font of the wrong kind fails too: a list never equals
        // "continuous".
        if (font.isTypeOf("IfcCurveStyleFont")) {
            EXPECT_EQ(font.getString("Name"), c.name);
            EXPECT_EQ(describeAll(font, "PatternList"), c.expected);
        } else {
            EXPECT_EQ(font.getString("Name"), c.expected);
        }
        EXPECT_EQ(recordOf(curveStyle.get("CurveColour")), "IFCCOLOURRGB($,0.,1.,0.)");
        EXPECT_EQ(static_cast<int>(recorder.texts(Diagnostic::Warning).size()), c.warnings);
    }
}

TEST_F(Styles, LinesAreNamedAfterTheirCategory) {
    CategoryTableInterface& categories = *settings.getCategoryTableForWrite();
    const auto create = [&](GStyleKind kind) {
        return session.getOrCreateGStyle(categories.getOrCreateGStyleId(OST_Walls, kind));
    };
    const IFCAnyHandle projection = create(GStyleKind::Projection);
    EXPECT_EQ(projection.getString("Name"), "Walls");
    // Asking again for the same kind returns the entity already written, while the cut style below
    // is a separate one with its own name.
    EXPECT_EQ(create(GStyleKind::Projection), projection);
    EXPECT_EQ(create(GStyleKind::Cut).getString("Name"), "Walls Cut");
    EXPECT_EQ(count(IFCEntityType::IfcDraughtingPreDefinedCurveFont), 1) << "both styles share it";
    EXPECT_FALSE(session.getOrCreateGStyle(kNoElement).hasValue());

    // Both sessions must arrive at the same name, so the number in it may not grow from one
    // session to the next.
    for (const char* attempt : {"once", "once more"}) {
        SCOPED_TRACE(attempt);
        ExportSession otherSession({}, &document);
        otherSession.getFileOwner() = file;
        IFCTransaction otherTransaction(otherSession.getFileOwner());
        EXPECT_EQ(otherSession.getOrCreateGStyle(categories.getOrCreateGStyleId(OST_Walls, GStyleKind::Other))
                      .getString("Name"),
                  "Walls 1");
    }
}

// --- fills -----------------------------------------------------------------------------------------------------------

TEST_F(Styles, FillsBecomeHatchings) {
    FillPatternTableInterface& patterns = *settings.getFillPatternTableForWrite();
    // The second delta is the distance between neighbouring lines, and its sign tells on which
    // side the next line lies. The first would shift the dashes along the line and is left at 0
    // here.
    const auto grid = [](double angle, double offset, std::vector<double> dashes = {}) {
        return FillGrid{.angle = angle, .deltas = {0, offset}, .dashes = std::move(dashes)};
    };
    // `hatchings` are pairs of spacing and angle.
    struct Case {
        const char* name;
        FillPatternTarget target;
        std::vector<FillGrid> grids;
        std::vector<std::pair<double, double>> hatchings;
    };
    // Angles go from radians to degrees. A negative offset becomes a positive spacing with the
    // angle turned by 180: 45 becomes 225, and 270 becomes 450, which is written as 90. The
    // drafting pattern is multiplied by the scale of 100, so 0.01 becomes 1, while model patterns
    // keep their size. A grid with zero offset is skipped. An odd number of dashes drops that grid
    // and those after it, but keeps the ones before, so only spacing 1 is left.
    const Case cases[] = {
        {"to the left", FillPatternTarget::Model, {grid(kPi / 4, 0.5)}, {{0.5, 45}}},
        {"to the right", FillPatternTarget::Model, {grid(kPi / 4, -0.5)}, {{0.5, 225}}},
        {"beyond a full turn", FillPatternTarget::Model, {grid(1.5 * kPi, -0.5)}, {{0.5, 90}}},
        {"on paper", FillPatternTarget::Drafting, {grid(0, 0.01)}, {{1, 0}}},
        {"one without width", FillPatternTarget::Model, {grid(0, 0), grid(0, 2)}, {{2, 0}}},
        {"broken dashes", FillPatternTarget::Model, {grid(0, 1), grid(0, 2, {1, 1, 1}), grid(0, 3)}, {{1, 0}}},
        {"nothing to draw", FillPatternTarget::Model, {grid(0, 0)}, {}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        const IFCAnyHandle style = session.getOrCreateFillPattern(patterns.add({c.name, c.target, c.grids}), 0, 100);
        // A pattern without a single usable grid gives an empty handle instead of a style with no
        // hatchings.
        EXPECT_EQ(style.hasValue(), !c.hatchings.empty());
        if (!style.hasValue()) continue;
        std::vector<IFCAnyHandle> members;
        style.get("FillStyles", members);
        std::vector<std::pair<double, double>> foundHatchings;
        for (const IFCAnyHandle& member : members) {
            // In IFC this attribute can hold a measure or an entity, so it is read into a type
            // that can take either.
            IFCHandleOrValue spacing;
            member.get("StartOfNextHatchLine", spacing);
            // The angle has been converted from radians, and the pairs are compared exactly, so
            // rounding to nine decimals removes the floating-point error.
            foundHatchings.emplace_back(spacing.getValue().getEDMVal()->asDouble(),
                                        std::round(member.getReal("HatchLineAngle") * 1e9) / 1e9);
        }
        EXPECT_EQ(foundHatchings, c.hatchings);
    }
    // The recorder is not cleared between the cases, so this is the total for the whole table.
    EXPECT_EQ(recorder.texts(Diagnostic::Warning).size(), 1u);
}

TEST_F(Styles, FillsKeepColourAndDashes) {
    const ElementId solidFill = settings.getSolidFillPatternId();
    const IFCAnyHandle green = session.getOrCreateFillPattern(solidFill, packColor(0, 255, 0), 100);
    // A solid fill has no lines, so its only member is a colour.
    EXPECT_EQ(describeAll(green, "FillStyles"), "($,0.,1.,0.)");
    EXPECT_NE(session.getOrCreateFillPattern(solidFill, packColor(255, 0, 0), 100), green);
    // Asked for after red, green must still be found, so the colour has to be part of what
    // identifies a remembered fill.
    EXPECT_EQ(session.getOrCreateFillPattern(solidFill, packColor(0, 255, 0), 100), green);

    const ElementId dashed = settings.getFillPatternTableForWrite()->add(
        {"Hatch", FillPatternTarget::Model, {{.origin = {1, 2}, .deltas = {0.5, 1}, .dashes = {0.25, 0.125}}}});
    std::vector<IFCAnyHandle> hatchings;
    session.getOrCreateFillPattern(dashed, 0, 100).get("FillStyles", hatchings);
    const IFCAnyHandle lineStyle = hatchings.at(0).get("HatchLineAppearance");
    EXPECT_EQ(lineStyle.getString("Name"), "Hatch:1");
    EXPECT_EQ(lineStyle.get("CurveFont").getString("Name"), "Hatch:1");
    // The dashes keep their lengths although the scale is 100, because this is a model pattern.
    EXPECT_EQ(describeAll(lineStyle.get("CurveFont"), "PatternList"), "(0.25,0.125)");
    // The start is the origin moved by the first delta along the line: 1 + 0.5 = 1.5. The second
    // delta does not enter, so y stays 2.
    EXPECT_EQ(recordOf(hatchings.at(0).get("PatternStart")), "IFCCARTESIANPOINT((1.5,2.))");
}

// --- items -----------------------------------------------------------------------------------------------------------

TEST_F(Styles, ItemsGetStylesOfTheirKind) {
    // Taken by reference, because the material and line style set here must be seen by
    // createStyle, which gets them through `exporter`.
    Exporter& elementExporter = session.getCurrentExporter();
    elementExporter.materialId = settings.getMaterialTableForWrite()->add({.name = "Brick"});
    elementExporter.gStyleId = settings.getCategoryTableForWrite()->getOrCreateGStyleId(OST_Walls);
    const ElementId solidFill = settings.getSolidFillPatternId();
    struct Case {
        const char* item;
        ElementId fill;
        std::vector<std::string> styles;
    };
    // Solids and surfaces get the style of the material and ignore a fill. Curve sets get the line
    // style and ignore it too. Fill areas get the line style, plus a fill style if there is a
    // fill. A polyline is not a kind that can be styled here, so it gets nothing and causes the
    // one warning checked below.
    const Case cases[] = {
        {"IfcExtrudedAreaSolid", solidFill, {"IfcSurfaceStyle"}},
        {"IfcFaceBasedSurfaceModel", kNoElement, {"IfcSurfaceStyle"}},
        {"IfcPlane", kNoElement, {"IfcSurfaceStyle"}},
        {"IfcGeometricCurveSet", solidFill, {"IfcCurveStyle"}},
        {"IfcAnnotationFillArea", kNoElement, {"IfcCurveStyle"}},
        {"IfcAnnotationFillArea", solidFill, {"IfcCurveStyle", "IfcFillAreaStyle"}},
        {"IfcPolyline", solidFill, {}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.item);
        const IFCAnyHandle item = file.createInstance(c.item);
        const IFCAnyHandle lineStyle = file.createStyle(exporter, &item, 0, c.fill);
        std::vector<std::string> styleTypes;
        for (const IFCAnyHandle& styled : findAll(IFCEntityType::IfcStyledItem)) {
            // Styled items of earlier cases are still in the file, so those that belong to other
            // items are passed over.
            if (styled.get("Item") != item) continue;
            std::vector<IFCAnyHandle> assignments, styles;
            styled.get("Styles", assignments);
            // The styles are not attached to the styled item directly but through an assignment,
            // which holds the actual list.
            assignments.at(0).get("Styles", styles);
            for (const IFCAnyHandle& style : styles) styleTypes.push_back(style.getTypeName().toUtf8());
        }
        EXPECT_EQ(styleTypes, c.styles);
        // The return value is the line style alone, so it is empty for items that got just a
        // surface style.
        EXPECT_EQ(lineStyle.hasValue(), std::ranges::count(c.styles, "IfcCurveStyle") == 1);
    }
    EXPECT_THAT(recorder.texts(Diagnostic::Warning),
                ElementsAre("IFC: Attempting to set surface/curve/fill style for unknown item."));
    EXPECT_THROW(file.createStyle(exporter, nullptr), ArgumentNullException);
}

TEST_F(Styles, NeedAMaterialAndIFC2x3) {
    const IFCAnyHandle solid = file.createInstance("IfcExtrudedAreaSolid");
    EXPECT_FALSE(file.createStyle(exporter, &solid).hasValue()) << "the element has no material";

    ExporterIFC ifc2x2Exporter(InterfaceFileType{9}, &document);
    ifc2x2Exporter.getFileOwner() = file;
    // This exporter does have a material, so the file type is the only reason left for writing
    // nothing.
    ifc2x2Exporter.getCurrentExporter().materialId = settings.getMaterialTableForWrite()->add({.name = "Brick"});
    file.createStyle(ifc2x2Exporter, &solid);
    EXPECT_EQ(count(IFCEntityType::IfcStyledItem), 0);
    // The surface style must be missing as well, so the material may not be converted before the
    // file type has been checked.
    EXPECT_EQ(count(IFCEntityType::IfcSurfaceStyle), 0);
    // Both cases are ordinary and pass silently, unlike the unknown item in the previous test.
    EXPECT_THAT(recorder.texts(Diagnostic::Warning), IsEmpty());
}

}    // namespace
