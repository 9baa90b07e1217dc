// What is open in the process: one database with its schemas and models, found by name or by id.
//
// Everything is in memory. In its folder the database leaves a small file that marks it and the diagnostics of the
// schemas, so that callers who keep, look at or delete a database find one. With an empty path for a folder it does
// without these files.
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
    std::uint32_t passed = 0;    // elements, the current one among them; 0: it stands before the first
    SdaiInstance current = 0;    // if that is an instance
};

class Database {
public:
    // Null when none is open.
    static Database* open();

    // --- schemas ---
    // Takes the place of the schema that had the name; "header_section_schema" is there from the start.
    const DefinedSchema& defineSchema(std::string_view name, std::shared_ptr<const Schema> schema);
    // The same once somebody asks for a schema of that name or of the schema's own, in whatever edition.
    // `read` may find none.
    using SchemaReader = std::function<std::shared_ptr<const Schema>()>;
    void defineSchemaWhenAsked(std::string name, std::string ownName, SchemaReader read);
    const DefinedSchema* findSchema(std::string_view name) const;    // the caller's name, else the schema's own
    // For the name that a file gives. Editions of a schema differ behind the "_": IFC2X3_TC1 is IFC2X3, corrected.
    const DefinedSchema* findSchemaOfFile(std::string_view name) const;
    const DefinedSchema* findSchema(const Schema& schema) const;
    const DefinedSchema* findSchema(SdaiSchema id) const;
    // The schema that an entry of the dictionary belongs to.
    const DefinedSchema* findSchemaOfEntry(std::uint32_t entryId) const;
    const DefinedSchema* findSchemaOfDictionary(SdaiModel dictionary) const;

    // --- models ---
    // Readers fill a model first and then put it in the place of the one of that name, so that a read that
    // fails leaves no model and the old one as it was. The old model's ids die.
    SdaiModel replaceModel(std::string_view repository, std::unique_ptr<Model> model);
    Model* findModel(std::string_view repository, std::string_view name) const;
    Model* findModel(SdaiModel id) const;
    // 0 when there is none. Finds the dictionaries as well: "IFC2X3_DICTIONARY_DATA".
    SdaiModel findModelId(std::string_view repository, std::string_view name) const;

    // 0 when there is none of that name; null when the id is none.
    SdaiRepository findRepository(std::string_view name) const;
    const char* findRepository(SdaiRepository id) const;

    // --- the life of a database. Each gives the status to report ---
    static int create(const std::filesystem::path& folder, std::string_view name);
    static int open(const std::filesystem::path& folder, std::string_view name);
    static int close(std::string_view name);
    static int remove(const std::filesystem::path& folder, std::string_view name);

    const std::filesystem::path& folder() const { return folder_; }

    // What callers hold ids of.
    Aggregates aggregates;
    ComputedAggregates computed;
    std::unordered_map<SdaiIterator, Iterator> iterators;

private:
    struct OpenModel {
        SdaiModel id;
        std::string repository;
        std::unique_ptr<Model> model;
    };

    Database(std::filesystem::path folder, std::string_view name);
    const OpenModel* findOpenModel(std::string_view repository, std::string_view name) const;
    void readSchemasOf(std::string_view name) const;
    const DefinedSchema& add(std::string_view name, std::shared_ptr<const Schema> schema) const;

    std::filesystem::path folder_;
    std::string name_;
    SdaiRepository data_;
    SdaiRepository dictionaries_;
    struct UnreadSchema {
        std::string name, ownName;
        SchemaReader read;
    };
    mutable std::vector<UnreadSchema> unread_;    // a program knows several schemas, and a file needs one
    mutable std::vector<std::unique_ptr<const DefinedSchema>> schemas_;
    std::vector<OpenModel> models_;
};

}    // namespace sdai
