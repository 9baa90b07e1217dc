// Reading and writing STEP files.
#include "sdai/files/FileReport.h"
#include "sdai/files/SourceFile.h"
#include "sdai/schema/NameTable.h"
#include "sdai/step/StepReader.h"
#include "sdai/step/StepWriter.h"
#include "sdai/store/Database.h"
#include "sdai/store/Parallel.h"
#include "sdai/store/Status.h"

using namespace sdai;

void edmiReadStepFileEx(const char* repository, const char* model, const char*, const char*, const char* file,
                        const char* logName, const char*, const char*, int, SdaiModel* modelId, int* warnings,
                        int* errors, int*) {
    if (modelId) *modelId = 0;
    call("edmiReadStepFileEx", [&] {
        Database* database = Database::current();
        if (!database || !database->findRepository(toStringView(repository))) return setStatus(kNotOpen);
        const SchemaFinder findSchema = [&](std::string_view schemaName) -> std::shared_ptr<const Schema> {
            const DefinedSchema* found = database->findSchemaOfFile(schemaName);
            return found && found->schema != headerSchema() ? found->schema : nullptr;
        };
        FileReport report("Read " + std::string(toStringView(file)), logName, warnings, errors);
        const std::string fileName(toStringView(file));
        const ReadOptions options{.threads = usableThreads(SourceFile(fileName).size() >> 20)};
        ReadResult result;
        const int refusal =
            readStepFile(fileName, std::string(toStringView(model)), findSchema, options, report.log, result);
        if (refusal) return report.setCallStatus(refusal);
        const SdaiModel id = database->addOrReplaceModel(toStringView(repository), std::move(result.data));
        database->addOrReplaceModel(toStringView(repository), std::move(result.header));
        if (modelId) *modelId = id;
    });
}

void edmiWriteStepFileEx(const char* repository, const char* model, const char* headerRepository,
                         const char* headerModel, const char* file, const char* logName, const char*, int, int,
                         int* warnings, int* errors, int*) {
    call("edmiWriteStepFileEx", [&] {
        const Database* database = Database::current();
        const Model* data = database ? database->findModel(toStringView(repository), toStringView(model)) : nullptr;
        if (!data) return setStatus(kNotOpen);
        Model* header = database->findModel(toStringView(headerRepository), toStringView(headerModel));
        FileReport report("Wrote " + std::string(toStringView(file)), logName, warnings, errors);
        const StepWriteOptions options{.threads = usableThreads()};
        if (!writeStepFile(*data, header, std::string(toStringView(file)), options, report.log))
            report.setCallStatus(kBadFile);
    });
}
