/*
 * Imports small IFC snippets and compares the materials on the resulting geometry with those the
 * snippets ask for. The fixture supplies the text of two surface styles, imports a single building
 * element with a given body, and gathers the colours found in its graphics. Two tests check which
 * style wins when several could apply, in current and in older files. The last one looks at the
 * material table instead, to see when styles share a material and how clashing names are resolved.
 */
#include "host/document/model/StyleSettings.h"
#include "host/geometry/solids/GPolyMesh.h"
#include "tests/StepText.h"
#include "tests/module/import/products/ProductFile.h"

namespace {

using ::testing::IsEmpty;

constexpr PackedColor kRed = packColor(255, 0, 0), kGreen = packColor(0, 255, 0);

// styles() only returns text, importProxy() replaces the document, and colors() reads that
// document, so colors() has to come after an import.
class ItemStyles : public ProductFile {
protected:
    // #90 is a red surface style, and #91 a green one that is half transparent. #92 and #93 apply them to the given
    // items.
    static std::string styles(const std::string& styledRed, const std::string& styledGreen = "$") {
        // Each % takes the next argument: styles("#60") makes #92 apply to #60 and leaves #93 with
        // $, that is, without an item. #93 still matters then, because a material can refer to it.
        // Both surface styles are called 'Paint', so the cases that expect two colours also need
        // materials of the same name to be kept apart.
        return fillIn(R"(
#80=IFCCOLOURRGB($,1.,0.,0.);
#81=IFCCOLOURRGB($,0.,1.,0.);
#82=IFCSURFACESTYLESHADING(#80);
#83=IFCSURFACESTYLERENDERING(#81,0.5,$,$,$,$,$,$,.FLAT.);
#90=IFCSURFACESTYLE('Paint',.BOTH.,(#82));
#91=IFCSURFACESTYLE('Paint',.BOTH.,(#83));
#92=IFCSTYLEDITEM(%,(#94),$);
#93=IFCSTYLEDITEM(%,(#95),$);
#94=IFCPRESENTATIONSTYLEASSIGNMENT((#90));
#95=IFCPRESENTATIONSTYLEASSIGNMENT((#91));)",
                      styledRed, styledGreen);
    }
    // Resetting the document keeps the elements and materials of one case out of the next. Only
    // the body items go through fillIn(); the other records are appended as they are.
    void importProxy(const std::string& bodyItems, const std::string& moreRecords) {
        document.reset();
        importProducts(fillIn(R"(
#100=IFCBUILDINGELEMENTPROXY('box',$,'Box',$,$,#50,#101,$,$);
#101=IFCPRODUCTDEFINITIONSHAPE($,$,(#102));
#102=IFCSHAPEREPRESENTATION(#7,'Body','SweptSolid',(%));)",
                              bodyItems) +
                           moreRecords,
                       "#100");
    }
    // The result is a set, so it tells which colours occur but not on how many faces. A face or
    // mesh without a material counts as kNoColor instead of being skipped, which is how a partly
    // styled body shows up.
    std::set<PackedColor> colors() const {
        const StyleTable<Material>& materials = *document->getStyleSettings()->getMaterialTable();
        const Element* const box = find("box");
        std::set<PackedColor> found;
        EXPECT_TRUE(box && box->getGRep()) << "the element has no graphics";
        // EXPECT_TRUE doesn't leave the function, so this return prevents a null dereference
        // below. The empty set also fails the caller's comparison, as every expected set has at
        // least one colour.
        if (!box || !box->getGRep()) return found;
        const auto add = [&](ElementId id) { found.insert(id.isValid() ? materials.get(id)->color : kNoColor); };
        forEachNode(*box->getGRep(), [&](const GNode& node, const Trf&) {
            // Solids have a material on each face, whereas a mesh has a single one, so the two
            // kinds of node are read differently.
            if (const auto* solid = dynamic_cast<const Geometry*>(&node))
                for (const Face& face : solid->faces()) add(face.getMaterialId());
            if (const auto* mesh = dynamic_cast<const GPolyMesh*>(&node)) add(mesh->getMaterialId());
        });
        return found;
    }
};

TEST_F(ItemStyles, BodiesHaveTheColoursOfTheFile) {
    const std::string mappedItem = R"(
#70=IFCMAPPEDITEM(#71,#72);
#71=IFCREPRESENTATIONMAP(#4,#73);
#72=IFCCARTESIANTRANSFORMATIONOPERATOR3D($,$,#5,$,$);
#73=IFCSHAPEREPRESENTATION(#7,'Body','SweptSolid',(#60,#61));)";
    // The block #60 without its top.
    const std::string cut = R"(
#70=IFCBOOLEANCLIPPINGRESULT(.DIFFERENCE.,#60,#71);
#71=IFCHALFSPACESOLID(#72,.F.);
#72=IFCPLANE(#73);
#73=IFCAXIS2PLACEMENT3D(#74,$,$);
#74=IFCCARTESIANPOINT((0.,0.,2.));)";
    const std::string cone = "#70=IFCRIGHTCIRCULARCONE(#4,1.,1.);";
    // Only the cone #75 is styled in the case that uses this, not the result #70, so the colour
    // has to come from the first operand.
    const std::string cutCone = R"(
#70=IFCBOOLEANRESULT(.DIFFERENCE.,#75,#61);
#75=IFCRIGHTCIRCULARCONE(#76,4.,2.);
#76=IFCAXIS2PLACEMENT3D(#77,$,$);
#77=IFCCARTESIANPOINT((4.5,0.5,0.));)";
    // The association ends in the middle of its record. It is completed either by "#111);", which
    // names the material directly, or by the layer set, whose text starts with the missing
    // "#114);". Both need the material records, which in turn need #93 from styles().
    const std::string association = "#110=IFCRELASSOCIATESMATERIAL('m',$,$,$,(#100),",
                      layer = "#114);#114=IFCMATERIALLAYERSET((#115),$);#115=IFCMATERIALLAYER(#111,0.2,$);";
    const std::string material =
        "#111=IFCMATERIAL('Grass');#112=IFCMATERIALDEFINITIONREPRESENTATION($,$,(#113),#111);"
        "#113=IFCSTYLEDREPRESENTATION(#7,$,$,(#93));";
    // Two triangles, each in its own shell.
    const std::string shells = R"(
#70=IFCSHELLBASEDSURFACEMODEL((#71,#72));
#71=IFCOPENSHELL((#73));
#72=IFCOPENSHELL((#74));
#73=IFCFACE((#75));
#74=IFCFACE((#76));
#75=IFCFACEOUTERBOUND(#77,.T.);
#76=IFCFACEOUTERBOUND(#78,.T.);
#77=IFCPOLYLOOP((#5,#110,#111));
#78=IFCPOLYLOOP((#5,#110,#112));
#110=IFCCARTESIANPOINT((1.,0.,0.));
#111=IFCCARTESIANPOINT((0.,1.,0.));
#112=IFCCARTESIANPOINT((0.,0.,1.));)";
    // clang-format off
    struct Case { const char* name; std::string bodyItems, moreRecords; std::set<PackedColor> colors; };
    // The innermost style wins: with #60 red and the cut result #70 green, the body is red. An
    // outer style fills in what has none of its own, so a red mapped item with a green #61 gives
    // both colours. The material comes last: #61 stays red while the unstyled #60 turns green. If
    // two styles apply to the same item, the red #92 is kept.
    const Case cases[] = {
        {"no style",                          "#60",     "",                                                {kNoColor}},
        {"an extruded solid",                 "#60",     styles("#60"),                                     {kRed}},
        {"styled twice",                      "#60",     styles("#60", "#60"),                              {kRed}},
        {"two of them",                       "#60,#61", styles("#60", "#61"),                              {kRed, kGreen}},
        {"one of two",                        "#60,#61", styles("#61"),                                     {kNoColor, kRed}},
        {"a cut solid",                       "#70",     cut + styles("#70"),                               {kRed}},
        {"a solid within the cut one",        "#70",     cut + styles("#60", "#70"),                        {kRed}},
        {"a mapped item",                     "#70",     mappedItem + styles("#70"),                        {kRed}},
        {"a mapped item, and a solid within", "#70",     mappedItem + styles("#70", "#61"),                 {kRed, kGreen}},
        {"one shell of two",                  "#70",     shells + styles("#71"),                            {kNoColor, kRed}},
        {"a face, and its shell",             "#70",     shells + styles("#73", "#72"),                     {kRed, kGreen}},
        {"a shell, and all of them",          "#70",     shells + styles("#71", "#70"),                     {kRed, kGreen}},
        {"a primitive within a cut one",      "#70",     cutCone + styles("#75"),                           {kRed}},
        {"with a material",                   "#60,#61", styles("#61") + association + "#111);" + material, {kRed, kGreen}},
        {"with a material layer",             "#60",     styles("$") + association + layer + material,      {kGreen}},
        {"a primitive",                       "#70",     cone + styles("#70"),                              {kRed}},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        importProxy(c.bodyItems, c.moreRecords);
        EXPECT_EQ(colors(), c.colors);
        // This covers the item that is styled twice as well: the surplus style is dropped without
        // a warning.
        EXPECT_THAT(warnings(), IsEmpty());
    }
}

// In IFC2x2, IfcStyledItem is abstract, colours have no name, and the attributes of surface styles are in another
// order.
TEST_F(ItemStyles, AreReadFromOlderFiles) {
    begin(building("#100") + "#100=IFCBUILDINGELEMENTPROXY('box',$,'Box',$,$,#50,#101,$,$);" + body(101, "#60") + R"(
#80=IFCCOLOURRGB(0.,1.,0.);
#81=IFCSURFACESTYLERENDERING(#80,0.5,$,$,$,$,$,$,.FLAT.);
#82=IFCSURFACESTYLE(.BOTH.,'Glass',(#81));
#83=IFCPRESENTATIONSTYLEASSIGNMENT((#82));
#84=IFCANNOTATIONSURFACEOCCURRENCE(#60,(#83),$);)",
          "IFC2X2_FINAL");
    ASSERT_EQ(importer->import(nullptr, nullptr), ItfGenericError::Success);
    const StyleTable<Material>& materials = *document->getStyleSettings()->getMaterialTable();
    ASSERT_TRUE(materials.findByName("Glass").isValid());
    // Exact comparison works because 0.5 has an exact binary representation, as does the 0.25 used
    // further down.
    EXPECT_EQ(materials.get(materials.findByName("Glass"))->transparency, 0.5f);
    EXPECT_EQ(colors(), std::set<PackedColor>{kGreen});
}

// Some programs give all styles the same name, and others write an unnamed one for each of a thousand faces. Importing
// the same file again adds no materials.
TEST_F(ItemStyles, OfTheSameNameStaySeparateIfTheyDiffer) {
    // The @ numbers count from the given id, so 110 yields #110 to #112. Ids must therefore be at
    // least three apart. The name is passed with its quotes, or as $ for none.
    const auto style = [](int id, const std::string& item, const std::string& name, const std::string& rendering) {
        return numberRecords(id, fillIn(R"(
@0=IFCSTYLEDITEM(%,(@1),$);
@1=IFCPRESENTATIONSTYLEASSIGNMENT((@2));
@2=IFCSURFACESTYLE(%,.BOTH.,(%));)",
                                        item, name, rendering));
    };
    // #81 and #83 look the same, as do #82 and #85, but they are separate records, so sharing a
    // material has to depend on the values and not on the record. #82 and #84 differ only in
    // transparency.
    const std::string renderings = R"(
#80=IFCCOLOURRGB($,1.,0.,0.);
#81=IFCSURFACESTYLESHADING(#80);
#82=IFCSURFACESTYLERENDERING(#80,0.5,$,$,$,$,$,$,.FLAT.);
#83=IFCSURFACESTYLESHADING(#80);
#84=IFCSURFACESTYLERENDERING(#80,0.25,$,$,$,$,$,$,.FLAT.);
#68=IFCEXTRUDEDAREASOLID(#65,#4,#6,2.);
#85=IFCSURFACESTYLERENDERING(#80,0.5,$,$,$,$,$,$,.FLAT.);)";
    // Each material is listed with its transparency.
    struct Case {
        const char* name;
        std::string firstStyle, secondStyle;
        std::vector<std::pair<std::string, float>> materials;
    };
    // In the third case, the second 'Paint' differs from the first and becomes "Paint 1". The
    // style that is really called 'Paint 1' differs from that one, so it moves on to "Paint 2".
    // Without a name, the record number of the first style is used, and #122 shares the material
    // of #112 because it looks the same.
    const Case cases[] = {
        {"one appearance", style(110, "#60", "'Paint'", "#81"), style(120, "#61", "'Paint'", "#83"), {{"Paint", 0.f}}},
        {"two appearances",
         style(110, "#60", "'Paint'", "#81"),
         style(120, "#61", "'Paint'", "#82"),
         {{"Paint", 0.f}, {"Paint 1", 0.5f}}},
        {"a name that is taken",
         style(110, "#60", "'Paint'", "#81"),
         style(120, "#61", "'Paint'", "#82") + style(130, "#68", "'Paint 1'", "#84"),
         {{"Paint", 0.f}, {"Paint 1", 0.5f}, {"Paint 2", 0.25f}}},
        {"one without name",
         style(110, "#60", "$", "#82"),
         style(120, "#61", "$", "#85"),
         {{"IfcSurfaceStyle #112", 0.5f}}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        document = createNewProject();
        // A new project may already have materials, so those are remembered and left out of the
        // comparison.
        const std::vector<ElementId> before = document->getStyleSettings()->getMaterialTable()->getIds();
        // Both rounds import into the same document, which is why importProxy() with its reset
        // isn't used here.
        for (int round = 0; round < 2; ++round)
            importProducts("#100=IFCBUILDINGELEMENTPROXY('box',$,'Box',$,$,#50,#101,$,$);" + body(101, "#60,#61,#68") +
                               renderings + c.firstStyle + c.secondStyle,
                           "#100");
        const StyleTable<Material>& materials = *document->getStyleSettings()->getMaterialTable();
        std::vector<std::pair<std::string, float>> imported;
        for (ElementId id : materials.getIds())
            if (std::ranges::find(before, id) == before.end())
                imported.emplace_back(materials.get(id)->name.toUtf8(), materials.get(id)->transparency);
        // Comparing vectors checks the number and order too, so a material added by the second
        // round would show up as an extra entry.
        EXPECT_EQ(imported, c.materials);
    }
}

}    // namespace
