// The toolkit's database with its two models, one for the entities of a file and one for its header. There is one
// database at a time: opening the next closes the one before, and its ids mean nothing then.
//
// What the toolkit refuses is thrown as an InvalidOperationException of the caller.
#pragma once

#include <array>

#include "EDMModel.h"
#include "host/base/AString.h"
#include "host/base/Exceptions.h"

enum class IFCVersion;

// The names under which the toolkit keeps the models.
inline constexpr const char* kDataRepository = "DataRepository";
inline constexpr const char* kDataModel = "zqk";
inline constexpr const char* kHeaderModel = "ifc_HeaderModel";

// An EXPRESS file, and the name by which the session knows the schema that it declares.
struct SchemaSource {
    AString file;
    AString name;
};

// The schemas of the files that can be read, the most usual first. They lie in the host's "EDM" folder.
std::vector<SchemaSource> getImportSchemas();

// For a new file.
SchemaSource getSchemaFileForVersion(IFCVersion version);

// By the debug switch "IFCDebugEDMToolkit": the folder of the database then has a list of the calls that
// failed, and stays.
bool isToolkitTraced();

// Opens a database in the folder, which must be empty, and defines the schema in it. Without a folder it has no files.
void openEDMSession(const AString& folder, const SchemaSource& schema, int cacheSize,
                    const FunctionId& caller = std::source_location::current());
void defineEDMSchema(const SchemaSource& schema, const FunctionId& caller = std::source_location::current());
EDMModel createEDMModel(const AString& schemaName, const char* modelName,
                        const FunctionId& caller = std::source_location::current());

// The model that is open now. Who keeps entities without an owner at hand keeps this beside them: once it is another,
// they mean nothing. Without a value when none is open.
EDMModel getOpenEDMModel();

// Without a value when there is no model of that name.
EDMModel findEDMModel(const char* modelName);

void closeEDMModel(const EDMModel& model, const FunctionId& caller = std::source_location::current());
// Opens it again. A new model is open already.
void openEDMModel(const EDMModel& model, const FunctionId& caller = std::source_location::current());
void closeEDMDatabase(const FunctionId& caller = std::source_location::current());
void closeEDMDatabaseIfOpen();
// Unless it is traced. A failure is a developer warning.
void deleteEDMDatabase(const AString& folder);

// The name of a defined type, by its number in the dictionary. Good until the next database is opened.
const AString& getNameOfType(std::uint32_t type, const FunctionId& caller = std::source_location::current());

// The schema of the open model, in which the names of types are looked up. UTF-8; empty before the first model.
const char* getCurrentSchemaName();
void setCurrentSchemaName(const AString& name);
