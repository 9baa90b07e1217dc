// Calls for sessions, databases, schemas, repositories and models.
#include <fstream>

#include "sdai/store/Database.h"
#include "sdai/store/Status.h"
#include "sdai/store/Trace.h"

using namespace sdai;

namespace {

// Appends the diagnostics with the schema's file name, because several schemas share one log.
void logDiagnostics(const std::filesystem::path& logFile, std::string_view schemaFile,
                    const SchemaDiagnostics& diagnostics) {
    std::ofstream(logFile, std::ios::app)
        << schemaFile << ": " << diagnostics.errors << " errors, " << diagnostics.warnings << " warnings\n"
        << diagnostics.text;
}

void defineSchema(Database& database, const std::string& schemaFile, const std::string& logName,
                  std::string_view schemaName, SchemaDiagnostics& diagnostics) {
    const auto read = [schemaFile, logFile = logName.empty() || database.folder().empty()
                                                 ? std::filesystem::path()
                                                 : database.folder() / logName](SchemaDiagnostics& found) {
        std::shared_ptr<const Schema> schema = loadSchema(schemaFile, found);
        if (!logFile.empty()) logDiagnostics(logFile, schemaFile, found);
        return schema;
    };
    const std::string nameInFile = readSchemaName(schemaFile);
    if (nameInFile.empty()) {
        (void)read(diagnostics);
        return setStatus(std::filesystem::exists(schemaFile) ? kBadSyntax : kBadFile,
                         "there is no EXPRESS schema in " + schemaFile);
    }
    database.defineSchema(schemaName.empty() ? nameInFile : std::string(schemaName), nameInFile, [read] {
        SchemaDiagnostics ignored;
        return read(ignored);
    });
}

SdaiModel findModel(const char* operation, const char* repositoryName, const char* modelName) {
    return call(operation, SdaiModel{0}, [&] {
        const Database* database = Database::current();
        const SdaiModel found =
            database ? database->findModelId(toStringView(repositoryName), toStringView(modelName)) : 0;
        return found ? found : refuse(kNotOpen, SdaiModel{0});
    });
}

void setAccess(const char* operation, SdaiModel id, Model::Access access) {
    call(operation, [&] {
        const Database* database = Database::current();
        if (database && database->findSchemaOfDictionary(id)) return;    // dictionaries are always open for reading
        Model* model = database ? database->findModel(id) : nullptr;
        if (!model) return setStatus(kNotOpen);
        model->setAccess(access);
    });
}

}    // namespace

// Only resets the status, because a session has no data of its own.
void sdaiOpenSession() { beginCall("sdaiOpenSession"); }

// Only resets the status, because callers only set the size of the memory, which is allocated as needed.
void edmiSetInternalDataBN(const char*, int, int, int, const tSdaiSelect*) { beginCall("edmiSetInternalDataBN"); }

void edmiCreateDatabase(const char* folder, const char* name, const char*) {
    call("edmiCreateDatabase", [&] {
        const int code = Database::create(toStringView(folder), toStringView(name));
        if (code == kBadFile) return setStatus(code, "nothing can be written to " + std::string(toStringView(folder)));
        setStatus(code);
    });
}

void edmiOpenDatabase(const char* folder, const char* name, const char*) {
    call("edmiOpenDatabase", [&] { setStatus(Database::open(toStringView(folder), toStringView(name))); });
}

void edmiCloseDatabase(const char* name) {
    call("edmiCloseDatabase", [&] { setStatus(Database::close(toStringView(name))); });
}

void edmiDeleteDatabase(const char* folder, const char* name, const char*) {
    call("edmiDeleteDatabase", [&] { setStatus(Database::remove(toStringView(folder), toStringView(name))); });
}

void edmiDefineSchema(const char* schemaFile, const char* diagnosticFile, const char* schemaName, int, int* warnings,
                      int* errors) {
    call("edmiDefineSchema", [&] {
        Database* database = Database::current();
        if (!database) return setStatus(kNotOpen);
        SchemaDiagnostics diagnostics;
        defineSchema(*database, std::string(toStringView(schemaFile)), std::string(toStringView(diagnosticFile)),
                     toStringView(schemaName), diagnostics);
        if (warnings) *warnings = diagnostics.warnings;
        if (errors) *errors = diagnostics.errors;
    });
}

void edmiTrace(int command, int, int, const char* file) {
    enum Command { kSetFile = 0x200, kStart = 0x400, kEnd = 0x1000 };
    call("edmiTrace", [&] {
        switch (command) {
            case kSetFile: return trace::setFile(file);
            case kStart: return trace::start();
            case kEnd: return trace::end();
            default: return setStatus(kWrongKind);
        }
    });
}

SdaiRepository edmiOpenRepositoryBN(const char* name, int) {
    return call("edmiOpenRepositoryBN", SdaiRepository{0}, [&] {
        const Database* database = Database::current();
        const SdaiRepository found = database ? database->findRepository(toStringView(name)) : 0;
        return found ? found : refuse(kNotOpen, SdaiRepository{0});
    });
}

SdaiSchema edmiGetSchema(const char* schemaName) {
    return call("edmiGetSchema", SdaiSchema{0}, [&] {
        const Database* database = Database::current();
        if (!database) return refuse(kNotOpen, SdaiSchema{0});
        const DefinedSchema* schema = database->findSchemaOfFile(toStringView(schemaName));
        return schema ? schema->id : refuse(kNoSuchSchema, SdaiSchema{0});
    });
}

SdaiModel edmiCreateModel(SdaiRepository repository, const char* modelName, SdaiSchema schema, int) {
    return call("edmiCreateModel", SdaiModel{0}, [&] {
        Database* database = Database::current();
        const char* repositoryName = database ? database->findRepositoryName(repository) : nullptr;
        if (!repositoryName) return refuse(kNotOpen, SdaiModel{0});
        const DefinedSchema* defined = database->findSchema(schema);
        if (!defined) return refuse(kNoSuchSchema, SdaiModel{0});
        if (database->findModel(repositoryName, toStringView(modelName))) return refuse(kExistsAlready, SdaiModel{0});
        return database->addOrReplaceModel(
            repositoryName, std::make_unique<Model>(std::string(toStringView(modelName)), defined->schema));
    });
}

void sdaiOpenModel(SdaiModel model, int mode) {
    setAccess("sdaiOpenModel", model, mode == 0 ? Model::Access::Read : Model::Access::ReadWrite);
}

void sdaiCloseModel(SdaiModel model) { setAccess("sdaiCloseModel", model, Model::Access::Closed); }

SdaiModel edmiGetModel(SdaiRepository repository, const char* modelName) {
    const Database* database = Database::current();
    const char* repositoryName = database ? database->findRepositoryName(repository) : nullptr;
    return findModel("edmiGetModel", repositoryName, modelName);
}

SdaiModel edmiGetModelBN(const char* repositoryName, const char* modelName) {
    return findModel("edmiGetModelBN", repositoryName, modelName);
}
