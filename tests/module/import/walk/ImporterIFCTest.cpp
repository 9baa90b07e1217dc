#include "ImporterIFC.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

namespace {

namespace fs = std::filesystem;

struct BeginImport : ::testing::Test {
    ItfGenericError begin(ImporterIFC& importer, const char* text) const {
        const std::string path = (fs::path(folder.getPath().toUtf8()) / "house.ifc").string();
        std::ofstream(path) << text;
        Trf placement;
        return importer.beginImport(path, "house", placement, false, false, {}, 1, nullptr, 1, nullptr);
    }
    const FileUtil::AutoCleanTempFolder folder;
};

constexpr const char* kHouse =
    "ISO-10303-21;\nHEADER;\nFILE_DESCRIPTION((''),'2;1');\nFILE_NAME('','',(''),(''),'','','');\n"
    "FILE_SCHEMA(('IFC2X3'));\nENDSEC;\nDATA;\n#1=IFCMATERIAL('Brick');\n#2=IFCNOTHING();\nENDSEC;\nEND-ISO-10303-21;\n";

TEST_F(BeginImport, OpensTheFile) {
    ImporterIFC importer;
    ASSERT_EQ(begin(importer, kHouse), ItfGenericError::Success);
    EXPECT_EQ(importer.getFileOwner().getEDMModel().getEntityCount(IFCEntityType::IfcMaterial, IFCSubtypes::Include),
              1);
    EXPECT_EQ(importer.getGenericUserWarnings().size(), 1u);
    EXPECT_EQ(begin(importer, "no model"), ItfGenericError::ReadFailed);
}

// Beginning a session closes the model of the previous one.
TEST_F(BeginImport, SessionsMayEndInAnyOrder) {
    auto first = std::make_unique<ImporterIFC>(), second = std::make_unique<ImporterIFC>();
    ASSERT_EQ(begin(*first, kHouse), ItfGenericError::Success);
    ASSERT_EQ(begin(*second, kHouse), ItfGenericError::Success);
    first.reset();
    EXPECT_EQ(second->getFileOwner().getEDMModel().getEntityCount(IFCEntityType::IfcMaterial, IFCSubtypes::Include), 1);
}

}    // namespace
