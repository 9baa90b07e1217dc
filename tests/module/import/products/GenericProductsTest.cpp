// Products that are imported as components, such as proxies and railings.
#include "host/document/interop/ExportLayerTable.h"
#include "host/document/model/BuiltInParameters.h"
#include "host/document/model/StyleSettings.h"
#include "host/elements/components/FamilyInstance.h"
#include "host/elements/components/FamilySolids.h"
#include "host/elements/components/ImportSymbol.h"
#include "host/elements/sketch/DatumPlane.h"
#include "module/common/ElementParameters.h"
#include "tests/StepText.h"
#include "tests/module/import/products/ProductFile.h"

namespace {

using GenericProducts = ProductFile;

// The name and the shape are written as they are, so the caller puts a name in quotes, as in
// "'Box'", or passes "$" for none. Only the guid gets its quotes here. Proxies have the placement
// #50 in common, so differences in their positions come from their shapes.
std::string proxy(int number, const std::string& guid, const std::string& name, const std::string& shape) {
    return "#" + std::to_string(number) + "=IFCBUILDINGELEMENTPROXY('" + guid + "',$," + name + ",$,$,#50," + shape +
           ",$,$);";
}

// Counts the solids that users can edit.
int countSolids(const FamilyInstance& instance) {
    int count = 0;
    // An extrusion adds 1. Other contents, such as drawings, add 0, because getElementAs returns
    // null for them.
    for (const ElementId id : instance.getComputedSymbol()->getSymbolFamily()->getContents())
        count += instance.getDocument()->getElementAs<ExtrusionElem>(id) != nullptr;
    return count;
}

// Each case imports a single proxy into a new document and compares its measured geometry with
// numbers worked out by hand. The corners include the offset (10, 0, 4) of the product.
TEST_F(GenericProducts, KeepTheirPositionAndShape) {
    // The operator #113 gives only an origin, so the mapped solid is shifted by 2 along y and
    // neither turned nor scaled. Its y range of 0 to 0.2 becomes 2 to 2.2.
    const std::string mapped = R"(
#110=IFCMAPPEDITEM(#111,#113);
#111=IFCREPRESENTATIONMAP(#4,#112);
#112=IFCSHAPEREPRESENTATION(#7,'Body','SweptSolid',(#60));
#113=IFCCARTESIANTRANSFORMATIONOPERATOR3D($,$,#114,$,$);
#114=IFCCARTESIANPOINT((0.,2.,0.));)";
    // The items go into the list of the body, and the extra entities are records that these items
    // need. The last number counts editable solids.
    struct Case {
        const char* name;
        std::string items, extraEntities;
        double volume;
        XYZ min, max;
        int solids;
    };
    // The block #60 measures 4 by 0.2 by 2.5, which gives the volume 2 and the far corner (14,
    // 0.2, 6.5). The second solid #61 adds a volume of 1 and extends the box to x = 15 and y = 1.
    const Case cases[] = {
        {"one solid", "#60", "", 2, {10, 0, 4}, {14, 0.2, 6.5}, 1},
        {"two solids", "#60,#61", "", 3, {10, 0, 4}, {15, 1, 6.5}, 2},
        {"mapped", "#110", mapped, 2, {10, 2, 4}, {14, 2.2, 6.5}, 1},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        // The cases use the same GUID, so the document of the previous case has to go first.
        // Otherwise, its product could be found in place of the new one.
        document.reset();
        importProducts(proxy(100, "box", "'Box'", "#101") + body(101, c.items) + c.extraEntities, "#100");
        // The cast gives null both for a product that was not imported and for one that became
        // another kind of element, so the assertion below covers both.
        const auto* box = dynamic_cast<const FamilyInstance*>(find("box"));
        ASSERT_TRUE(box);
        const Measured found = measure(*box);
        EXPECT_NEAR(found.volume, c.volume, 1e-9);
        EXPECT_THAT(found.box.min, Near(c.min));
        EXPECT_THAT(found.box.max, Near(c.max));
        // The mapped case also expects one solid: a shape that is reached through a map must still
        // end up as an extrusion in the family.
        EXPECT_EQ(countSolids(*box), c.solids);

        EXPECT_EQ(box->getName(), "Box");
        EXPECT_EQ(box->getCategoryId(), OST_GenericModel);
        const auto* level = document->getElementAs<Level>(box->getAssocLevelId());
        ASSERT_TRUE(level);
        EXPECT_EQ(level->getName(), "First floor");
    }
}

// The door is only related to an opening of the wall, and the proxy "stray" to nothing.
TEST_F(GenericProducts, AreImportedWithoutAContainer) {
    // The list at the end names only the wall. The door has to be reached from the wall through
    // #111, the opening #110 and #112, while no record refers to the proxy #200.
    importProducts("#100=IFCWALL('wall',$,$,$,$,#50,#101,$);" + body(101, "#60") + R"(
#110=IFCOPENINGELEMENT('hole',$,$,$,$,#50,$,$);
#111=IFCRELVOIDSELEMENT('v',$,$,$,#100,#110);
#112=IFCRELFILLSELEMENT('f',$,$,$,#110,#120);
#120=IFCDOOR('door',$,$,$,$,#50,#121,$,$,$);)" +
                       body(121, "#61") + proxy(200, "stray", "$", "#201") + body(201, "#61"),
                   "#100");
    ASSERT_TRUE(find("door") && find("stray"));
    // The door has no level of its own in the file, so it is expected on that of the wall. For the
    // stray proxy, the expected result is an invalid id rather than some default level.
    EXPECT_EQ(find("door")->findLevelId(), find("wall")->findLevelId());
    EXPECT_FALSE(find("stray")->findLevelId().isValid());
}

// The lamp takes its opening along when it moves. Far from the ceiling, the opening no longer cuts it.
TEST_F(GenericProducts, TakeTheirOpeningsAlongWhenMoved) {
    // The opening and the lamp use the same shape #120, a square with sides of 1 around (1.5, 0)
    // that is extruded by 1. It covers x from 1 to 2 and the whole thickness of 0.2, so it removes
    // 1 * 0.2 * 1 = 0.2 from the ceiling's volume of 2.
    importProducts("#100=IFCCOVERING('ceiling',$,$,$,$,#50,#101,$,.CEILING.);" + body(101, "#60") +
                       "#110=IFCOPENINGELEMENT('hole',$,$,$,$,#50,#120,$);" + body(120, "#122") + R"(
#122=IFCEXTRUDEDAREASOLID(#123,#4,#6,1.);
#123=IFCRECTANGLEPROFILEDEF(.AREA.,$,#124,1.,1.);
#124=IFCAXIS2PLACEMENT2D(#125,$);
#125=IFCCARTESIANPOINT((1.5,0.));
#111=IFCRELVOIDSELEMENT('v',$,$,$,#100,#110);
#112=IFCRELFILLSELEMENT('f',$,$,$,#110,#130);
#130=IFCFLOWTERMINAL('lamp',$,$,$,$,#50,#120,$);)",
                   "#100,#130");
    const Element* const ceiling = find("ceiling");
    auto* const lamp = document->getElementAs<FamilyInstance>(find("lamp")->getId());
    ASSERT_TRUE(ceiling && lamp);
    // Moved by 1, the opening covers x from 2 to 3, which is still inside the ceiling's range of 0
    // to 4, so the volume stays 1.8. The move by 20 takes it past the end, and the full volume of
    // 2 must come back.
    for (const auto& [metres, volume] : {std::pair(0., 1.8), std::pair(1., 1.8), std::pair(20., 2.)}) {
        // The host measures lengths in feet, hence the division.
        lamp->move(XYZ(metres, 0, 0) / 0.3048);
        EXPECT_NEAR(measure(*ceiling).volume, volume, 1e-6) << metres;
    }
}

// The category of a railing determines its class, but not its predefined type.
TEST_F(GenericProducts, RememberTheirClassAndType) {
    // clang-format off
    struct Case { const char* entity; const char *exportAs, *exportType; };
    // Empty strings mean that nothing is expected to be stored. A railing without a defined type
    // needs no entry, since its category already tells the class, but with HANDRAIL both the class
    // and the type are expected.
    const Case cases[] = {
        {"IFCBUILDINGELEMENTPROXY('thing',$,$,$,$,#50,#101,$,$)", "",           ""},
        {"IFCMEMBER('thing',$,$,$,$,#50,#101,$)",                 "IfcMember",  ""},
        {"IFCRAILING('thing',$,$,$,$,#50,#101,$,.HANDRAIL.)",     "IfcRailing", "HANDRAIL"},
        {"IFCRAILING('thing',$,$,$,$,#50,#101,$,.NOTDEFINED.)",   "",           ""},
        {"IFCSLAB('thing',$,$,$,$,#50,#101,$,.LANDING.)",         "IfcSlab",    "LANDING"},
    };
    // clang-format on
    for (const Case& c : cases) {
        SCOPED_TRACE(c.entity);
        document.reset();
        // The property set is the same in all cases. It shows that ordinary properties arrive
        // whether or not a class and a type are stored beside them.
        importProducts(fillIn("#100=%;", c.entity) + body(101, "#60") + R"(
#200=IFCRELDEFINESBYPROPERTIES('r',$,$,$,(#100),#201);
#201=IFCPROPERTYSET('s',$,'Pset_Mine',$,(#202));
#202=IFCPROPERTYSINGLEVALUE('Colour',$,IFCLABEL('green'),$);)",
                       "#100");
        const Element* thing = find("thing");
        ASSERT_TRUE(thing);
        // A missing parameter counts as an empty string here, so the cases with empty expectations
        // accept either.
        EXPECT_EQ(getStringParameterByName(thing, nullptr, "IFCExportAs").value_or(""), c.exportAs);
        EXPECT_EQ(getStringParameterByName(thing, nullptr, "IFCExportType").value_or(""), c.exportType);
        EXPECT_EQ(getStringParameterByName(thing, nullptr, "Colour").value_or(""), "green");
    }
}

// The table is made to assign a different class to the category, so the test passes only if the
// class from the file is stored with the element itself.
TEST_F(GenericProducts, KeepTheirClassDespiteTheExportTable) {
    ExportLayerTable& table = getExportLayerTableForWrite();
    const ExportLayerTable original = table;    // restored below, because all documents share the table
    table.set("Generic Models", {}, -1, {"IfcPile", ""});
    importProducts("#100=IFCFASTENER('bolt',$,$,$,$,#50,#101,$);" + body(101, "#60"), "#100");
    // This has to come before the assertions, because a failing ASSERT_TRUE leaves the test at
    // once and later tests would then see the changed table.
    table = original;
    ASSERT_TRUE(find("bolt"));
    EXPECT_EQ(getStringParameterByName(find("bolt"), nullptr, "IFCExportAs").value_or(""), "IfcFastener");
}

// Names that differ only in case count as equal, so the second chair gets the number of its
// record, 200, as a suffix. The product without a name is called after its category, with a
// counter.
TEST_F(GenericProducts, BecomeFamiliesWithUniqueNames) {
    importProducts(proxy(100, "a", "'Chair'", "#101") + body(101, "#60") + proxy(200, "b", "'chair'", "#201") +
                       body(201, "#61") + proxy(300, "c", "$", "#301") + body(301, "#60"),
                   "#100,#200,#300");
    std::vector<AString> names;
    // Only in-place families are collected, so other families in the document do not matter. The
    // matcher below also fails if the import creates one too many.
    for (const Family* family : document->getElements<Family>())
        if (family->isInPlace()) names.push_back(family->getName());
    EXPECT_THAT(names, ::testing::UnorderedElementsAre("Chair", "chair 200", "Generic Model 1"));
}

// Representations other than the body become drawings, in the subcategory for their purpose. Solids beside a body are
// left out.
TEST_F(GenericProducts, KeepTheirDrawings) {
    // The set #310 combines a polyline and a circle and serves as plan and footprint. The axes use
    // only the polyline #311.
    const std::string curves = R"(
#310=IFCGEOMETRICCURVESET((#311,#320));
#311=IFCPOLYLINE((#312,#313,#314));
#312=IFCCARTESIANPOINT((0.,0.));
#313=IFCCARTESIANPOINT((2.,0.));
#314=IFCCARTESIANPOINT((2.,1.));
#320=IFCCIRCLE(#63,0.5);)";
    const auto shape = [](int number, const char* identifier, const char* item) {
        return "#" + std::to_string(number) + "=IFCSHAPEREPRESENTATION(#7," + identifier + ",$,(" + item + "));";
    };
    const std::string representations = shape(102, "'Body'", "#60") + shape(103, "'Axis'", "#311") +
                                        shape(104, "'Plan'", "#310") + shape(105, "'FootPrint'", "#310") +
                                        shape(106, "'Clearance'", "#61") + shape(107, "'Axis'", "#311");
    // The last two lists run in parallel: the drawing at an index is expected in the subcategory
    // at the same index.
    struct Case {
        const char *name, *shapes;
        double volume;
        std::vector<const char*> drawings, subcategories;
    };
    // The second axis, #107, is expected under "Other", although the first goes to "Axis". The
    // clearance solid #106 is missing beside the body, but becomes a drawing with the volume 1
    // when it is the only shape.
    const Case cases[] = {
        {"beside a body",
         "#102,#103,#104,#105,#106,#107",
         2,
         {"Axis", "Plan", "FootPrint", "Axis"},
         {"Axis", "Annotation", "Boundary", "Other"}},
        {"alone", "#105", 0, {"FootPrint"}, {"Boundary"}},
        {"solid alone", "#106", 1, {"Clearance"}, {"Other"}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        document.reset();
        importProducts(proxy(100, "thing", "'Thing'", "#101") + "#101=IFCPRODUCTDEFINITIONSHAPE($,$,(" + c.shapes +
                           "));" + representations + curves,
                       "#100");
        const auto* thing = dynamic_cast<const FamilyInstance*>(find("thing"));
        ASSERT_TRUE(thing);
        EXPECT_NEAR(measure(*thing).volume, c.volume, 1e-9);
        std::vector<AString> drawings, subcategories;
        for (const ElementId id : thing->getComputedSymbol()->getSymbolFamily()->getContents()) {
            const auto* drawing = document->getElementAs<ImportInstance>(id);
            // The family also contains the solid of the body, which is not a drawing.
            if (!drawing) continue;
            drawings.push_back(drawing->getName());
            subcategories.push_back(
                document->getStyleSettings()->getCategoryTable()->getName(drawing->getCategoryId()));
        }
        // The order counts here, so the drawings must be in the family in the order in which the
        // product lists its shapes.
        EXPECT_THAT(drawings, ::testing::ElementsAreArray(c.drawings));
        EXPECT_THAT(subcategories, ::testing::ElementsAreArray(c.subcategories));
    }
}

// #112 and #117 use the map as it is, #123 mirrors it, and #133 doubles its height. The type #210 has the property
// HeatingDryBulb, which the host calls by another name. Such properties of types once caused a crash.
TEST_F(GenericProducts, ShareMappedShapes) {
    // Besides the records of the body, this writes first + 2 and first + 3. Calls must therefore
    // use numbers far enough apart, such as 110 and 115.
    const auto writeMappedShape = [](int first, const std::string& transformation) {
        const std::string itemId = "#" + std::to_string(first + 2), transformationId = "#" + std::to_string(first + 3);
        return body(first, itemId) + itemId + "=IFCMAPPEDITEM(#200," + transformationId + ");" + transformationId +
               "=" + transformation + ";";
    };
    const std::string commonEntities = R"(
#200=IFCREPRESENTATIONMAP(#4,#201);
#201=IFCSHAPEREPRESENTATION(#7,'Body','SweptSolid',(#60,#61));
#202=IFCDIRECTION((0.,-1.,0.));
#203=IFCDIRECTION((1.,0.,0.));
#210=IFCFURNITURETYPE('type',$,'Bench',$,$,(#212),$,$,$,.NOTDEFINED.);
#211=IFCRELDEFINESBYTYPE('t',$,$,$,(#100,#105),#210);
#212=IFCPROPERTYSET('set',$,'Pset_SpaceThermalDesign',$,(#213));
#213=IFCPROPERTYSINGLEVALUE('HeatingDryBulb',$,IFCREAL(20.),$);)";
    const std::string identity = "IFCCARTESIANTRANSFORMATIONOPERATOR3D($,$,#5,1.,$)";
    // The mirroring operator has the y axis (0, -1, 0), which turns the y range 0 to 1 into -1 to
    // 0. The last operator has a third scale of 2, so the height grows from 2.5 to 5 and the
    // volume from 3 to 6.
    importProducts(proxy(100, "a", "'A'", "#110") + writeMappedShape(110, identity) + proxy(105, "b", "'B'", "#115") +
                       writeMappedShape(115, identity) + proxy(120, "mirrored", "'C'", "#121") +
                       writeMappedShape(121, "IFCCARTESIANTRANSFORMATIONOPERATOR3D(#203,#202,#5,1.,#6)") +
                       proxy(130, "high", "'D'", "#131") +
                       writeMappedShape(131, "IFCCARTESIANTRANSFORMATIONOPERATOR3DNONUNIFORM($,$,#5,1.,$,1.,2.)") +
                       commonEntities,
                   "#100,#105,#120,#130");
    struct Case {
        const char* name;
        double volume;
        XYZ min, max;
    };
    const Case cases[] = {
        {"a", 3, {10, 0, 4}, {15, 1, 6.5}},
        {"b", 3, {10, 0, 4}, {15, 1, 6.5}},
        {"mirrored", 3, {10, -1, 4}, {15, 0, 6.5}},
        {"high", 6, {10, 0, 4}, {15, 1, 9}},
    };
    std::set<ElementId> symbols;
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        const auto* product = dynamic_cast<const FamilyInstance*>(find(c.name));
        ASSERT_TRUE(product);
        symbols.insert(product->getTypeId());
        const Measured found = measure(*product);
        EXPECT_NEAR(found.volume, c.volume, 1e-9);
        EXPECT_THAT(found.box.min, Near(c.min));
        EXPECT_THAT(found.box.max, Near(c.max));
    }
    // The products "a" and "b" share a symbol, while the mirrored and the high one need their own,
    // which makes three for four products.
    EXPECT_EQ(symbols.size(), 3u);
    // The loop has already asserted that "a" is a FamilyInstance, so the cast cannot give null
    // here.
    const FamilySymbol& bench = *dynamic_cast<const FamilyInstance*>(find("a"))->getComputedSymbol();
    // The family is named after the type #210, not after the product 'A', and the symbol keeps the
    // GUID of the type.
    EXPECT_EQ(bench.getSymbolFamily()->getName(), "Bench");
    EXPECT_EQ(bench.getParameterValue(IFC_TYPE_GUID), StringParameterValue("type"));
    EXPECT_THAT(warnings(), ::testing::IsEmpty());
}

// Each product consists of two benches, in some cases with a plan. Some files position a product only by its mapped
// items. Products with the same `symbolNumber` share a symbol.
TEST_F(GenericProducts, ShareCombinationsOfMappedShapes) {
    // clang-format off
    struct Case { const char* name; std::string items, drawings; XYZ min, max; int symbolNumber; };
    // What counts for sharing is the distance between the benches. Items #212 and #213 lie at y =
    // 2 and 4, as far apart as #211 and #212 at 0 and 2, so only the position of the product
    // differs. Plans are compared by content: #230 and #231 are separate records with equal lines,
    // whereas the line of #232 is shorter.
    const Case cases[] = {
        {"a",              "#211,#212", "",      {10, 0, 4}, {15, 3, 6.5}, 0},
        {"b",              "#211,#212", "",      {10, 0, 4}, {15, 3, 6.5}, 0},
        {"moved by items", "#212,#213", "",      {10, 2, 4}, {15, 5, 6.5}, 0},
        {"farther apart",  "#211,#213", "",      {10, 0, 4}, {15, 5, 6.5}, 1},
        {"with a plan",    "#211,#212", ",#230", {10, 0, 4}, {15, 3, 6.5}, 2},
        {"with the same",  "#211,#212", ",#231", {10, 0, 4}, {15, 3, 6.5}, 2},
        {"with another",   "#211,#212", ",#232", {10, 0, 4}, {15, 3, 6.5}, 3},
    };
    // clang-format on
    std::string products, numbers;
    for (int first = 1000; const Case& c : cases) {
        // The shape is written by hand instead of with the function body, which this local name
        // hides, because the drawings must be in the same list as the body.
        const std::string shape = "#" + std::to_string(first + 1), body = "#" + std::to_string(first + 2);
        products += proxy(first, c.name, "$", shape) + shape + "=IFCPRODUCTDEFINITIONSHAPE($,$,(" + body + c.drawings +
                    "));" + body + "=IFCSHAPEREPRESENTATION(#7,'Body','MappedRepresentation',(" + c.items + "));";
        numbers += (numbers.empty() ? "#" : ",#") + std::to_string(first);
        first += 10;
    }
    importProducts(products + R"(
#200=IFCREPRESENTATIONMAP(#4,#201);
#201=IFCSHAPEREPRESENTATION(#7,'Body','SweptSolid',(#60,#61));
#211=IFCMAPPEDITEM(#200,#221);
#212=IFCMAPPEDITEM(#200,#222);
#213=IFCMAPPEDITEM(#200,#223);
#221=IFCCARTESIANTRANSFORMATIONOPERATOR3D($,$,#5,$,$);
#222=IFCCARTESIANTRANSFORMATIONOPERATOR3D($,$,#224,$,$);
#223=IFCCARTESIANTRANSFORMATIONOPERATOR3D($,$,#225,$,$);
#224=IFCCARTESIANPOINT((0.,2.,0.));
#225=IFCCARTESIANPOINT((0.,4.,0.));
#230=IFCSHAPEREPRESENTATION(#7,'FootPrint',$,(#240));
#231=IFCSHAPEREPRESENTATION(#7,'FootPrint',$,(#241));
#232=IFCSHAPEREPRESENTATION(#7,'FootPrint',$,(#242));
#240=IFCPOLYLINE((#5,#224));
#241=IFCPOLYLINE((#5,#224));
#242=IFCPOLYLINE((#5,#226));
#226=IFCCARTESIANPOINT((0.,1.,0.));)",
                   numbers);
    std::map<int, std::set<ElementId>> symbols;
    std::set<ElementId> allSymbols;
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        const auto* product = dynamic_cast<const FamilyInstance*>(find(c.name));
        ASSERT_TRUE(product);
        const Measured found = measure(*product);
        // Two benches with a volume of 3 each. The plans are lines and add nothing.
        EXPECT_NEAR(found.volume, 6, 1e-9);
        EXPECT_THAT(found.box.min, Near(c.min));
        EXPECT_THAT(found.box.max, Near(c.max));
        symbols[c.symbolNumber].insert(product->getTypeId());
        allSymbols.insert(product->getTypeId());
    }
    // This checks that products with the same number share one symbol. The comparison after it
    // checks that different numbers do not, since a symbol common to two groups would make the
    // total smaller than the number of groups.
    for (const auto& [number, shared] : symbols) EXPECT_EQ(shared.size(), 1u) << number;
    EXPECT_EQ(allSymbols.size(), symbols.size());
}

// Representation maps are nested forty deep, and each shows the next one twice. Complex properties are nested in the
// same way.
TEST_F(GenericProducts, AreOmittedIfTheirShapeGrowsExponentially) {
    // Each level but the last doubles the count, so the first map stands for 2^39 copies of the
    // block, more than 500 billion. An import that expanded them all would not finish in
    // reasonable time.
    std::string maps, properties;
    for (int depth = 0; depth < 40; ++depth) {
        const int first = 1000 + 10 * depth;
        const bool isLast = depth == 39;
        // The placeholder % is filled before the records are numbered, so the inserted @2 and @3
        // also become real numbers. @10 is the map of the next level, whose numbers start 10
        // higher.
        maps += numberRecords(first, fillIn(R"(
@0=IFCREPRESENTATIONMAP(#4,@1);
@1=IFCSHAPEREPRESENTATION(#7,'Body','SweptSolid',(%));
@2=IFCMAPPEDITEM(@10,#900);
@3=IFCMAPPEDITEM(@10,#900);)",
                                            isLast ? "#60" : "@2,@3"));
        const char* const members = isLast ? "#902" : "@14,@15";
        properties += numberRecords(first, fillIn(R"(
@4=IFCCOMPLEXPROPERTY('a',$,'a',(%));
@5=IFCCOMPLEXPROPERTY('b',$,'b',(%));)",
                                                  members, members));
    }
    // The box has a simple shape, but its property set contains both the plain property #902 and
    // the nested #1004. The nesting must cost neither the box nor its plain property.
    importProducts(proxy(100, "endless", "$", "#101") + body(101, "#103") + "#103=IFCMAPPEDITEM(#1000,#900);" +
                       proxy(200, "box", "$", "#201") + body(201, "#60") + R"(
#900=IFCCARTESIANTRANSFORMATIONOPERATOR3D($,$,#5,1.,$);
#902=IFCPROPERTYSINGLEVALUE('Colour',$,IFCLABEL('green'),$);)" +
                       maps + properties + R"(
#910=IFCRELDEFINESBYPROPERTIES('r',$,$,$,(#200),#911);
#911=IFCPROPERTYSET('s',$,'Set',$,(#902,#1004));)",
                   "#100,#200");
    EXPECT_FALSE(find("endless"));
    ASSERT_TRUE(find("box"));
    EXPECT_EQ(getStringParameterByName(find("box"), nullptr, "Colour").value_or(""), "green");
    // The records contain no cycle, but the same warning is expected for shapes that merely grow
    // too much.
    EXPECT_THAT(warnings(), ::testing::Contains(::testing::HasSubstr("refer to themselves")));
}

// Products without a shape must not leave empty families, and others must still be imported.
TEST_F(GenericProducts, WithoutAShapeLeaveNothingBehind) {
    // One product has no representation at all, and the other has a solid that is extruded by 0
    // and so encloses nothing.
    importProducts(proxy(100, "nothing", "'Nothing'", "$") + proxy(200, "flat", "'Flat'", "#201") + body(201, "#203") +
                       "#203=IFCEXTRUDEDAREASOLID(#62,#4,#6,0.);" + proxy(300, "box", "'Box'", "#301") +
                       body(301, "#60"),
                   "#100,#200,#300");
    EXPECT_FALSE(find("nothing") || find("flat"));
    EXPECT_TRUE(find("box"));
    // Counting all instances also catches a leftover that could not be found by its GUID.
    EXPECT_EQ(document->getElements<FamilyInstance>().size(), 1u);
    EXPECT_THAT(warnings(), ::testing::Contains(::testing::HasSubstr("#200")));
}

}    // namespace
