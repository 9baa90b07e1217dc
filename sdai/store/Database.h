// The database that is open in this process, with its schemas and models, which can be found by name or id.
//
// All data is in memory. The database's folder only holds a small marker file and the diagnostics of the schemas, for
// callers that check, keep or delete databases. If the folder's path is empty, there are no files.
#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "sdai/schema/Schema.h"
#include "sdai/store/Aggregates.h"
#include "sdai/store/ComputedAggregates.h"
#include "sdai/store/Dictionary.h"
#include "sdai/store/Model.h"

namespace sdai {

inline constexpr const char* kDataRepository = "DataRepository";
inline constexpr const char* kDictionaryRepository = "DictionaryRepository";

struct Iterator {
    SdaiAggregate aggregate;
    std::uint32_t position = 0;    // of the current element, from 1; 0: before the first
    SdaiInstance current = 0;      // the current element; 0 if it isn't an instance
};

class Database {
public:
    // Returns null if no database is open.
    static Database* current();

    // --- schemas ---
    // Defines a schema, which is read when a caller first looks for `name` or `nameInFile`, or another edition of them.
    // `read` may return null. "header_section_schema" is always defined.
    using SchemaReader = std::function<std::shared_ptr<const Schema>()>;
    void defineSchema(std::string name, std::string nameInFile, SchemaReader read);
    // Finds a schema by the name under which it was defined or, if none has this name, by the name in its file.
    // Returns null if there is none, like the functions below.
    const DefinedSchema* findSchema(std::string_view name) const;
    // Finds the schema that a file names, or another edition of it. The names of editions differ after the "_":
    // IFC2X3_TC1 is a corrected IFC2X3.
    const DefinedSchema* findSchemaOfFile(std::string_view name) const;
    const DefinedSchema* findSchema(const Schema& schema) const;
    const DefinedSchema* findSchema(SdaiSchema id) const;
    const DefinedSchema* findSchemaOfEntry(std::uint32_t entryId) const;
    const DefinedSchema* findSchemaOfDictionary(SdaiModel dictionary) const;

    // --- models ---
    // Adds a model to the repository, replaces the one of the same name there, and invalidates that one's ids. Readers
    // complete a model before they add it, so a failed read leaves the old one unchanged.
    SdaiModel addOrReplaceModel(std::string_view repository, std::unique_ptr<Model> model);
    Model* findModel(std::string_view repository, std::string_view name) const;
    Model* findModel(SdaiModel id) const;
    // Returns 0 if there is none. Also finds dictionaries: "IFC2X3_DICTIONARY_DATA".
    SdaiModel findModelId(std::string_view repository, std::string_view name) const;

    // Return 0 or null if there is no such repository.
    SdaiRepository findRepository(std::string_view name) const;
    const char* findRepositoryName(SdaiRepository id) const;

    // --- life cycle; each function returns a status ---
    static int create(const std::filesystem::path& folder, std::string_view name);
    static int open(const std::filesystem::path& folder, std::string_view name);
    static int close(std::string_view name);
    static int remove(const std::filesystem::path& folder, std::string_view name);

    const std::filesystem::path& folder() const { return folder_; }

    // Objects that callers refer to by id.
    Aggregates aggregates;
    ComputedAggregates computedAggregates;
    std::unordered_map<SdaiIterator, Iterator> iterators;

private:
    struct ModelEntry {
        SdaiModel id;
        std::string repository;
        std::unique_ptr<Model> model;
    };

    Database(std::filesystem::path folder, std::string_view name);
    const ModelEntry* findModelEntry(std::string_view repository, std::string_view name) const;
    void readSchemasNamed(std::string_view name) const;
    void add(std::string_view name, std::shared_ptr<const Schema> schema) const;

    std::filesystem::path folder_;
    std::string name_;
    SdaiRepository dataRepository_;
    SdaiRepository dictionaryRepository_;
    struct UnreadSchema {
        std::string name, nameInFile;
        SchemaReader read;
    };
    mutable std::vector<UnreadSchema> unreadSchemas_;    // defined, but not needed yet
    mutable std::vector<std::unique_ptr<const DefinedSchema>> schemas_;
    std::vector<ModelEntry> models_;
};

}    // namespace sdai
