#include "module/import/session/CategoryChoice.h"

#include "host/document/interop/ExportLayerTable.h"
#include "host/document/model/BuiltInCategories.h"
#include "host/document/model/StyleSettings.h"
#include "tests/module/import/ImportFile.h"

namespace {

// Restores the user's table of categories after each test.
class CategoryChoices : public ImportFile {
protected:
    ~CategoryChoices() override { getImportIFCCategoryTableForWrite() = originalTable; }
    const ImportIFCCategoryTable originalTable = getImportIFCCategoryTableForWrite();
};

TEST_F(CategoryChoices, FollowTheAssemblyThenTheTypeThenTheClass) {
    getImportIFCCategoryTableForWrite().set("IfcCovering", "Don't Import", "");
    getImportIFCCategoryTableForWrite().set("IfcPlate", "Furniture", "Shelves");
    begin(R"(
#1=IFCMEMBER('a',$,$,$,$,$,$,$);
#2=IFCMEMBER('b',$,$,$,$,$,$,$);
#3=IFCSTAIR('c',$,$,$,$,$,$,$,$);
#4=IFCRELAGGREGATES('d',$,$,$,#3,(#2));
#5=IFCSLAB('e',$,$,$,$,$,$,$,.ROOF.);
#6=IFCSLAB('f',$,$,$,$,$,$,$,.FLOOR.);
#7=IFCWALLSTANDARDCASE('g',$,$,$,$,$,$,$);
#8=IFCCOVERING('h',$,$,$,$,$,$,$,$);
#9=IFCPLATE('i',$,$,$,$,$,$,$);
#10=IFCFLOWSEGMENT('j',$,$,$,$,$,$,$);
#11=IFCPIPESEGMENTTYPE('k',$,$,$,$,$,$,$,$,.NOTDEFINED.);
#12=IFCRELDEFINESBYTYPE('l',$,$,$,(#10),#11);
#13=IFCBUILDINGSTOREY('m',$,$,$,$,$,$,$,$,$);
#14=IFCSITE('n',$,$,$,$,$,$,$,$,$,$,$,$,$);
#15=IFCRELAGGREGATES('o',$,$,$,#14,(#13));
#16=IFCWALL('p',$,$,$,$,$,$,$);
#17=IFCRELAGGREGATES('q',$,$,$,#8,(#16));)");
    struct Case {
        int entity;
        ElementId category;
        bool doImport;
    };
    const Case cases[] = {
        {1, OST_GenericModel, true}, {2, OST_Stairs, true},        {5, OST_Roofs, true},
        {6, OST_Floors, true},       {7, OST_Walls, true},         {8, OST_GenericModel, false},
        {10, OST_Pipes, true},       {13, OST_GenericModel, true}, {16, OST_Walls, false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.entity);
        const CategoryChoice choice = getCategoryIdForEntity(ObjectInFile(entity(c.entity)), session());
        EXPECT_EQ(choice.category, c.category);
        EXPECT_EQ(choice.doImport, c.doImport);
    }
    const ElementId shelves = getCategoryIdForEntity(ObjectInFile(entity(9)), session()).category;
    const Category* category = document->getStyleSettings()->getCategoryTable()->getCategory(shelves);
    ASSERT_TRUE(category);
    EXPECT_EQ(category->name, "Shelves");
    EXPECT_EQ(category->parentId, OST_Furniture);
}

TEST_F(CategoryChoices, AxesAndPlansHaveTheirOwnSubcategories) {
    using enum RepresentationPurpose;
    begin("");
    EXPECT_EQ(getSubcategoryIdForImport(session(), OST_Walls, Body), OST_Walls);
    EXPECT_EQ(getSubcategoryIdForImport(session(), OST_StructuralFraming, Axis), OST_BeamAnalytical);
    EXPECT_EQ(getSubcategoryIdForImport(session(), OST_Stairs, Boundary), OST_StairsOutlines);
    const ElementId axis = getSubcategoryIdForImport(session(), OST_Furniture, Axis);
    EXPECT_NE(axis, OST_Furniture);
    EXPECT_EQ(getSubcategoryIdForImport(session(), OST_Furniture, Axis), axis);
    EXPECT_EQ(document->getStyleSettings()->getCategoryTable()->getCategory(axis)->parentId, OST_Furniture);
}

}    // namespace
