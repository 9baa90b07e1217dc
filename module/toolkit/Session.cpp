#include "module/toolkit/Session.h"

#include <algorithm>
#include <string>
#include <unordered_map>

#include "IFCCharBuffer.h"
#include "IFCFileModelOptions.h"
#include "host/base/AutoName.h"
#include "host/base/DebugModes.h"
#include "host/base/FileUtil.h"
#include "host/document/interop/IFCFileTypes.h"
#include "module/toolkit/ToolkitErrors.h"
#include "module/toolkit/ToolkitMemory.h"

namespace {

constexpr const char* kDatabase = "zqk";
constexpr const char* kPassword = "zqk";    // not secret, because only the owner can access the folder
constexpr int kReadAndWrite = 1;

std::string currentSchemaName;
std::unordered_map<std::uint32_t, AString> typeNames;    // cached, because properties use the same few again and again

void startTrace(const AString& folder) {
    const AString file = FileUtil::joinPath(folder, "tracefile.log");
    dbgOut(AString::format("Failed calls of the toolkit are logged in %s\n", file));
    edmiTrace(0x200, 0x6160000, 0, IFCCharBuffer(file).text());
    edmiTrace(0x400, 0, 0, nullptr);
}

// Lets the toolkit find an IFCEntityType by number instead of by name.
void numberEntityTypes() {
    static const std::vector<const char*> names = [] {
        std::vector<const char*> all;
        for (int type = 0; type < static_cast<int>(IFCEntityType::UNKNOWN); ++type)
            all.push_back(getIFCEntityName(static_cast<IFCEntityType>(type)));
        return all;
    }();
    edmiSetNumberedEntityNames(names.data(), static_cast<int>(names.size()));
}

void stopTrace() { edmiTrace(0x1000, 0, 0, nullptr); }

}    // namespace

bool isToolkitTraced() {
    const DebugModes::DebugMode* mode = DebugModes::find("IFCDebugEDMToolkit");
    return mode && mode->isSet();
}

static SchemaSource findSource(const IFCSchema& schema) {
    return {FileUtil::joinPath(FileUtil::joinPath(AutoName::installedDirectory(), "EDM"), schema.file), schema.name};
}

std::vector<SchemaSource> getImportSchemas() {
    std::vector<SchemaSource> sources;
    for (const IFCSchema& schema : getIFCSchemas()) sources.push_back(findSource(schema));
    return sources;
}

SchemaSource getSchemaFileForVersion(IFCVersion version) {
    const auto types = getIFCFileTypes();
    const auto row = std::ranges::find(types, version, &IFCFileType::version);
    return findSource(row == types.end() ? types.front().schema : row->schema);
}

IFCFileModelOptions IFCFileModelOptions::forVersion(IFCVersion version) {
    const SchemaSource schema = getSchemaFileForVersion(version);
    IFCFileModelOptions options;
    options.setSchemaFile(schema.file);
    options.setSchemaName(schema.name);
    return options;
}

void openEDMSession(const AString& folder, const SchemaSource& schema, int cacheSize, const FunctionId& caller) {
    if (isToolkitTraced()) startTrace(folder);
    closeEDMDatabaseIfOpen();
    typeNames.clear();

    sdai::tSdaiSelect size;
    size.kind = sdaiINTEGER;
    size.value.integer = cacheSize;
    edmiSetInternalDataBN("EDM_MEMORY_BLOCKS", 0, 0, 0, &size);
    queryAndThrowEDMError(caller);

    if (!folder.empty()) FileUtil::createDirectory(folder);
    const IFCCharBuffer path(folder);
    edmiCreateDatabase(path.text(), kDatabase, kPassword);
    queryAndThrowEDMError(caller);
    edmiOpenDatabase(path.text(), kDatabase, kPassword);
    queryAndThrowEDMError(caller);
    sdaiOpenSession();
    numberEntityTypes();
    defineEDMSchema(schema, caller);
}

void defineEDMSchema(const SchemaSource& schema, const FunctionId& caller) {
    int warnings = 0, errors = 0;
    edmiDefineSchema(IFCCharBuffer(schema.file).text(), "schema.log", IFCCharBuffer(schema.name).text(), 0, &warnings,
                     &errors);
    queryAndThrowEDMError(caller);
}

EDMModel createEDMModel(const AString& schemaName, const char* modelName, const FunctionId& caller) {
    const SdaiRepository repository = edmiOpenRepositoryBN(kDataRepository, kReadAndWrite);
    queryAndThrowEDMError(caller);
    const SdaiSchema schema = edmiGetSchema(IFCCharBuffer(schemaName).text());
    queryAndThrowEDMError(caller);
    const SdaiModel model = edmiCreateModel(repository, modelName, schema, 0x10043);
    queryAndThrowEDMError(caller);
    openEDMModel(EDMModel(model), caller);
    return EDMModel(model);
}

EDMModel findEDMModel(const char* modelName) {
    const SdaiModel model = edmiGetModelBN(kDataRepository, modelName);
    return queryEDMError() ? EDMModel() : EDMModel(model);
}

EDMModel getOpenEDMModel() { return findEDMModel(kDataModel); }

void openEDMModel(const EDMModel& model, const FunctionId& caller) {
    sdaiOpenModel(model.id(), kReadAndWrite);
    queryAndThrowEDMError(caller);
}

void closeEDMModel(const EDMModel& model, const FunctionId& caller) {
    sdaiCloseModel(model.id());
    queryAndThrowEDMError(caller);
}

void closeEDMDatabase(const FunctionId& caller) {
    edmiCloseDatabase(kDatabase);
    queryAndThrowEDMError(caller);
}

void closeEDMDatabaseIfOpen() {
    edmiCloseDatabase(kDatabase);
    (void)queryEDMError();    // ignores the error if none was open
}

void deleteEDMDatabase(const AString& folder) {
    if (isToolkitTraced()) return stopTrace();
    edmiDeleteDatabase(IFCCharBuffer(folder).text(), kDatabase, kPassword);
    if (checkEDMError()) dbgWarn("IFC: EDM: Error deleting database");
}

const AString& getNameOfType(std::uint32_t type, const FunctionId& caller) {
    if (const auto known = typeNames.find(type); known != typeNames.end()) return known->second;
    EDMAllocated<char> name;
    sdaiGetAttrBN(type, "Name", sdaiSTRING, &name.data);
    queryAndThrowEDMError(caller);
    return typeNames.emplace(type, EDMString(name.data).toAString()).first->second;
}

const char* getCurrentSchemaName() { return currentSchemaName.c_str(); }

void setCurrentSchemaName(const AString& name) { currentSchemaName = name.toUtf8(); }
