// The calls that read and write ifcXML files, as the module uses them.
#include "sdai/store/Database.h"
#include "tests/SourceTree.h"
#include "tests/sdai/calls/TestDatabase.h"
#include "tests/sdai/xml/XmlReading.h"

using namespace sdai;
using sdai::testing::xmlOf;

namespace {

const std::string kPerson = "<IfcPerson id='i7'><Id>x</Id></IfcPerson>";

// Defines three schemas before each test, writes documents into the test's folder and reads them
// into the model zqk. warnings and errors take the counts of the reads and writes made through the
// helpers.
class XmlFileTest : public sdai::testing::TestDatabase {
protected:
    XmlFileTest() {
        struct {
            const char* file;
            const char* name;
        } schemas[] = {
            {"IFC2X3_TC1.exp", "IFC2x3"}, {"IFC2X2_ADD1.exp", "IFC2x2_FINAL"}, {"IFC2X_PROXY.exp", "IFC2x_FINAL"}};
        // These hide the members of the same name, which so keep -1 until a read or write sets
        // them.
        int warnings, errors;
        for (const auto& schema : schemas) {
            edmiDefineSchema((inSourceTree("EDM/") + schema.file).c_str(), "schema.log", schema.name, 0, &warnings,
                             &errors);
        }
    }

    std::string write(const std::string& document) const {
        std::ofstream(folder / "in.ifcXML", std::ios::binary) << document;
        return folder / "in.ifcXML";
    }

    // Tries schemas until one is that of the document. Returns the status of each try.
    std::string readAsImportDoes(const std::string& document) {
        const std::string file = write(document), logFile = file + ".log";
        std::string statuses;
        for (const char* schema : {"IFC2x3", "IFC2x2_FINAL", "IFC2x_FINAL"}) {
            edmiReadXMLFile(file.c_str(), logFile.c_str(), "DataRepository", "zqk", nullptr, nullptr, schema, 0,
                            &warnings, &errors, nullptr);
            statuses += (statuses.empty() ? "" : " ") + std::to_string(sdaiErrorQuery());
            // Only a schema that doesn't match leads to another try. Success and faults in the
            // file end the loop, so a document for IFC2x2 gives "1004 0" and a broken one a single
            // status.
            if (sdaiErrorQuery() != kNoSuchSchema) break;
        }
        return statuses;
    }

    int writeModel(const std::string& fileName, const char* configuration) {
        const std::string file = folder / fileName;
        edmiWriteXMLFileEx("DataRepository", "zqk", nullptr, "DataRepository", "ifc_HeaderModel", configuration,
                           file.c_str(), (file + ".log").c_str(), 0, 0, 0x80080, &warnings, &errors, nullptr);
        return sdaiErrorQuery();
    }

    int warnings = -1;
    int errors = -1;
};

TEST_F(XmlFileTest, ReadsWithTheSchemaOfTheDocument) {
    struct {
        std::string schemaInNamespace;
        const char* statuses;
    } cases[] = {{"IFC2x3", "0"}, {"IFC2x2", "1004 0"}, {"IFC2x", "1004 1004 0"}, {"IFC4", "1004 1004 1004"}};
    static_assert(kNoSuchSchema == 1004);
    for (const auto& c : cases) {
        SCOPED_TRACE(c.schemaInNamespace);
        std::string document =
            xmlOf(kPerson + "<IfcHat/>", "http://www.iai-tech.org/ifcXML/" + c.schemaInNamespace + "/FINAL");
        // xmlOf names the configuration i-ifc2x3, by which a document with an unknown namespace
        // would be accepted as IFC2x3. Replacing that name leaves the namespace to decide alone,
        // so that IFC4 is refused three times.
        document.replace(document.find("i-ifc2x3"), 8, "i-ifc4xx");
        EXPECT_EQ(readAsImportDoes(document), c.statuses);
        // IfcHat is unknown, which makes the one error where the document is read; the refused
        // IFC4 document must leave a count of one too.
        EXPECT_EQ(errors, 1);
    }
    // The last document was refused under all three schemas, so this finds the model read from the
    // one before it.
    const SdaiModel modelId = edmiGetModelBN("DataRepository", "zqk");
    const Model* model = Database::current()->findModel(modelId);
    ASSERT_TRUE(model);
    EXPECT_EQ(sdai::testing::recordsOf(*model).substr(0, 16), "#7=IFCPERSON('x'");
    EXPECT_TRUE(edmiGetModelBN("DataRepository", "ifc_HeaderModel"));
}

TEST_F(XmlFileTest, LeavesTheOldModelWhenAReadFails) {
    EXPECT_EQ(readAsImportDoes(xmlOf(kPerson)), "0");
    const SdaiModel oldModel = edmiGetModelBN("DataRepository", "zqk");
    const std::string good = xmlOf(kPerson);
    // Cutting before the end tag of Id leaves a document with the right schema that breaks only
    // after an instance has begun.
    EXPECT_EQ(readAsImportDoes(good.substr(0, good.find("</Id>"))), std::to_string(kBadSyntax));
    // The same number must still lead to a model, so the old one was neither replaced nor deleted.
    EXPECT_EQ(edmiGetModelBN("DataRepository", "zqk"), oldModel);
    EXPECT_TRUE(Database::current()->findModel(oldModel));
    EXPECT_NE(textOf(folder / "in.ifcXML.log").find("not well-formed"), std::string::npos)
        << textOf(folder / "in.ifcXML.log");
    EXPECT_EQ(readAsImportDoes(good), "0");
}

TEST_F(XmlFileTest, PutsTheNameOfAConfigurationIntoTheDocument) {
    ASSERT_EQ(readAsImportDoes(xmlOf(kPerson)), "0");
    struct {
        const char* text;
        const char* expected;    // in the document; empty: refused
    } cases[] = {
        {"<configuration id='our-own'><option/></configuration>", "configuration=\"our-own\""},
        {"<?xml version='1.0'?><configuration/>", "configuration=\"i-ifc2x3\""},
        {"", ""},
        {"format=XML", ""},
        {"<configuration id='cut", ""},
    };
    const SdaiSchema schema = edmiGetSchema("IFC2x3");
    for (const auto& c : cases) {
        SCOPED_TRACE(c.text);
        char* diagnostics = nullptr;
        int configuration = 0;
        edmiCreateXMLConfiguration(schema, c.text, 0, 0, 0, 0, &diagnostics, &configuration);
        EXPECT_EQ(sdaiErrorQuery(), *c.expected ? 0 : int{kBadSyntax});
        // Diagnostics are given exactly when the text is refused. The call of edmiFree below
        // therefore also gets null, for the accepted texts.
        EXPECT_EQ(diagnostics == nullptr, *c.expected != 0);
        edmiFree(diagnostics);
        if (!configuration) continue;
        char *name, *others[4];
        // All five strings belong to the caller, who frees each with edmiFree.
        edmiGetXMLConfiguration(configuration, &name, &others[0], &others[1], &others[2], &others[3]);
        EXPECT_EQ(writeModel("out.ifcXML", name), sdaiOK);
        EXPECT_NE(textOf(folder / "out.ifcXML").find(c.expected), std::string::npos);
        EXPECT_EQ(textOf(folder / "out.ifcXML.log").find("error:"), std::string::npos);
        edmiFree(name);
        for (char* other : others) edmiFree(other);
    }
    char* name = nullptr;
    edmiGetXMLConfiguration(99, &name, nullptr, nullptr, nullptr, nullptr);
    EXPECT_EQ(sdaiErrorQuery(), kIndexOutside);
    // Unlike 99, the number 0 is accepted, and what it leaves in name can be handed to the writer.
    // Strings that aren't wanted may be null.
    edmiGetXMLConfiguration(0, &name, nullptr, nullptr, nullptr, nullptr);
    EXPECT_EQ(writeModel("default.ifcXML", name), sdaiOK);
    edmiFree(name);
}

TEST_F(XmlFileTest, RefusesMissingModelsRepositoriesAndSchemas) {
    // No document has been read yet, so there is no model zqk to write.
    EXPECT_EQ(writeModel("out.ifcXML", nullptr), kNotOpen);
    // The file is a good one, so that the failures below come from the names.
    const std::string file = write(xmlOf(kPerson));
    edmiReadXMLFile(file.c_str(), nullptr, "Nowhere", "zqk", nullptr, nullptr, "IFC2x3", 0, nullptr, nullptr, nullptr);
    EXPECT_EQ(sdaiErrorQuery(), kNotOpen);
    edmiReadXMLFile(file.c_str(), nullptr, "DataRepository", "zqk", nullptr, nullptr, "IFC9", 0, nullptr, nullptr,
                    nullptr);
    EXPECT_EQ(sdaiErrorQuery(), kNoSuchSchema);
    // With every pointer null the call must still return, and with the same status as for an
    // unknown repository.
    edmiReadXMLFile(nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, 0, nullptr, nullptr, nullptr);
    EXPECT_EQ(sdaiErrorQuery(), kNotOpen);
}

}    // namespace
