#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <set>

#include "host/base/Resources.h"
#include "host/document/interop/ExportLayerTable.h"
#include "host/document/model/ADocument.h"
#include "host/document/model/StyleSettings.h"
#include "tests/SourceTree.h"

namespace {

// The export table has no IFC class for these categories. Their elements are aids for drawing, belong to others, or are
// written in another way, such as grids.
const std::set<ElementId> kNotExported = {OST_BeamAnalytical,     OST_ColumnAnalytical, OST_Grids,          OST_Parts,
                                          OST_ProjectInformation, OST_RoomTags,         OST_StairsOutlines, OST_Views};

constexpr ElementId kCategories[] = {
#define X(constant, ...) constant,
    BUILT_IN_CATEGORIES(X)
#undef X
};

// Returns the names of all entities in the schemas, in lower case.
std::set<std::string> readEntityNames() {
    std::set<std::string> names;
    for (const auto& file : std::filesystem::recursive_directory_iterator(inSourceTree("EDM"))) {
        std::ifstream in(file.path());
        for (std::string word, previous; in >> word; previous = word)
            if (previous == "ENTITY") names.insert(AString(word.substr(0, word.find(';'))).toLower().toUtf8());
    }
    return names;
}

}    // namespace

TEST(IfcClasses, ExistForEveryExportedCategory) {
    const std::set<std::string> entities = readEntityNames();
    ASSERT_GT(entities.size(), 100u);
    for (ElementId id : kCategories) {
        const AString name = findBuiltInCategory(id)->name;
        SCOPED_TRACE(name.toUtf8());
        ExportLayerInfo info;
        ASSERT_EQ(getExportLayerTableForWrite().lookup(name, {}, -1, info), !kNotExported.contains(id));
        const std::string ifcClass = info.getIFCClass().toLower().toUtf8();
        EXPECT_TRUE(ifcClass.empty() || ifcClass == "default" || entities.contains(ifcClass) ||
                    entities.contains(ifcClass + "type"))
            << ifcClass;
    }
}

TEST(IfcClasses, AreImportedAsExistingCategories) {
    const ADocument document;
    AString category, subcategory;
    for (const std::string& entity : readEntityNames())
        EXPECT_TRUE(!getImportIFCCategoryTableForWrite().lookup(entity, category, subcategory) ||
                    document.getStyleSettings()->getCategoryTable()->findCategory(category).isValid())
            << category;
    // The import has its own rules for the categories of these classes.
    for (const char* name : {"IfcSLAB", "IfcMEMBER", "IfcWALL", "IfcDOOR"})
        EXPECT_FALSE(getImportIFCCategoryTableForWrite().lookup(name, category, subcategory)) << name;
    ASSERT_TRUE(getImportIFCCategoryTableForWrite().lookup("IfcPIPESEGMENTTYPE", category, subcategory));
    EXPECT_EQ(category, findBuiltInCategory(OST_Pipes)->name);
    // The import looks this category up by name.
    EXPECT_EQ(AString::loadString(IDS_GENERIC_MODEL), findBuiltInCategory(OST_GenericModel)->name);
}
