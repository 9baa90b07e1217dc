// The toolkit's database, with one model for the entities of a file and one for its header. Only one database is open
// at a time: opening another closes it, and makes its ids invalid.
//
// If the toolkit refuses, functions with the parameter `caller` throw an InvalidOperationException that names it.
#pragma once

#include <vector>

#include "EDMModel.h"
#include "host/base/AString.h"
#include "host/base/Exceptions.h"

enum class IFCVersion;

// The names of the toolkit's repository and of its models.
inline constexpr const char* kDataRepository = "DataRepository";
inline constexpr const char* kDataModel = "zqk";
inline constexpr const char* kHeaderModel = "ifc_HeaderModel";

// An EXPRESS file, and the session's name for the schema that it declares.
struct SchemaSource {
    AString file;
    AString name;
};

// Returns the schemas that can be imported, the most common first. Their EXPRESS files are in the folder EDM.
std::vector<SchemaSource> getImportSchemas();

// Returns the schema for new files of this version, or the default one if the version is unknown.
SchemaSource getSchemaFileForVersion(IFCVersion version);

// Returns whether the debug switch "IFCDebugEDMToolkit" is on. The database's folder is then kept, with a log of failed
// calls.
bool isToolkitTraced();

// Opens a database in an empty folder, and defines the schema in it. Without a folder, the database has no files.
void openEDMSession(const AString& folder, const SchemaSource& schema, int cacheSize,
                    const FunctionId& caller = std::source_location::current());
void defineEDMSchema(const SchemaSource& schema, const FunctionId& caller = std::source_location::current());
EDMModel createEDMModel(const AString& schemaName, const char* modelName,
                        const FunctionId& caller = std::source_location::current());

// Returns the open model, or one without a value. Opening another model makes entities invalid, so callers that keep
// entities should also remember their model.
EDMModel getOpenEDMModel();

// Returns a model without a value if there is none with that name.
EDMModel findEDMModel(const char* modelName);

void closeEDMModel(const EDMModel& model, const FunctionId& caller = std::source_location::current());
// Opens a closed model again. New models are already open.
void openEDMModel(const EDMModel& model, const FunctionId& caller = std::source_location::current());
void closeEDMDatabase(const FunctionId& caller = std::source_location::current());
void closeEDMDatabaseIfOpen();
// If the toolkit is traced, only ends the trace, and keeps the database. Failures are logged as developer warnings.
void deleteEDMDatabase(const AString& folder);

// Returns the name of a defined type, given its id in the dictionary. Valid until the next database is opened.
const AString& getNameOfType(std::uint32_t type, const FunctionId& caller = std::source_location::current());

// Returns the name of the open model's schema, in which types are looked up. UTF-8; empty before the first model.
const char* getCurrentSchemaName();
void setCurrentSchemaName(const AString& name);
