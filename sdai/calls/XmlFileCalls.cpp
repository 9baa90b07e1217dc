// Reading and writing ifcXML files.
#include "sdai/files/FileReport.h"
#include "sdai/files/SourceFile.h"
#include "sdai/store/Database.h"
#include "sdai/store/Parallel.h"
#include "sdai/store/Status.h"
#include "sdai/xml/XmlConfiguration.h"
#include "sdai/xml/XmlReader.h"
#include "sdai/xml/XmlWriter.h"

namespace sdai {
namespace {

// Returns the names of the configurations made by edmiCreateXMLConfiguration. The first one has number 1.
std::vector<std::string>& configurationNames() {
    static std::vector<std::string> names;
    return names;
}

int readXml(const std::string& file, std::string_view repository, std::string_view model, std::string_view schemaName,
            FileReport& report) {
    Database* database = Database::current();
    if (!database || !database->findRepository(repository)) return kNotOpen;
    const DefinedSchema* schema = database->findSchema(schemaName);
    if (!schema) return kNoSuchSchema;

    const ReadOptions options{.threads = usableThreads(SourceFile(file).size() >> 20)};
    ReadResult read;
    const int refusal = readXmlFile(file, std::string(model), schema->schema, options, report.log, read);
    if (refusal) return refusal;
    database->addOrReplaceModel(repository, std::move(read.data));
    database->addOrReplaceModel(repository, std::move(read.header));
    return sdaiOK;
}

}    // namespace
}    // namespace sdai

using namespace sdai;

void edmiCreateXMLConfiguration(SdaiSchema schema, const char* text, int, int, int, int, char** diagnostics,
                                int* configuration) {
    call("edmiCreateXMLConfiguration", [&] {
        if (diagnostics) *diagnostics = nullptr;
        Database* database = Database::current();
        if (!database || !database->findSchema(schema)) return setStatus(database ? kNoSuchSchema : kNotOpen);
        std::string name, problem;
        if (!readXmlConfiguration(toStringView(text), name, problem)) {
            if (diagnostics) *diagnostics = copyForCaller(problem);
            return setStatus(kBadSyntax);
        }
        configurationNames().push_back(std::move(name));
        if (configuration) *configuration = static_cast<int>(configurationNames().size());
    });
}

void edmiGetXMLConfiguration(int configuration, char** name, char** unused1, char** unused2, char** unused3,
                             char** unused4) {
    call("edmiGetXMLConfiguration", [&] {
        for (char** text : {name, unused1, unused2, unused3, unused4}) {
            if (text) *text = nullptr;
        }
        if (configuration < 0 || configuration > static_cast<int>(configurationNames().size()))
            return setStatus(kIndexOutside);
        if (name)
            *name = copyForCaller(configuration ? configurationNames()[configuration - 1] : kDefaultXmlConfiguration);
    });
}

void edmiWriteXMLFileEx(const char* repository, const char* modelName, const char*, const char* headerRepository,
                        const char* headerModel, const char* configuration, const char* file, const char* logFile, int,
                        int, int, int* warnings, int* errors, int*) {
    call("edmiWriteXMLFileEx", [&] {
        const Database* database = Database::current();
        const Model* model =
            database ? database->findModel(toStringView(repository), toStringView(modelName)) : nullptr;
        if (!model) return setStatus(kNotOpen);
        Model* header = database->findModel(toStringView(headerRepository), toStringView(headerModel));
        FileReport report("Wrote " + std::string(toStringView(file)), logFile, warnings, errors);
        XmlWriteOptions options{.threads = usableThreads()};
        if (toStringView(configuration) != kDefaultXmlConfiguration)
            options.configuration = toStringView(configuration);
        report.setCallStatus(writeXmlFile(*model, header, std::string(toStringView(file)), options, report.log));
    });
}

void edmiReadXMLFile(const char* file, const char* logFile, const char* repository, const char* model, const char*,
                     const char*, const char* schemaName, int, int* warnings, int* errors, int*) {
    call("edmiReadXMLFile", [&] {
        FileReport report("Read " + std::string(toStringView(file)), logFile, warnings, errors);
        report.setCallStatus(readXml(std::string(toStringView(file)), toStringView(repository), toStringView(model),
                                     toStringView(schemaName), report));
    });
}
