#include "sdai/store/Database.h"

#include <algorithm>
#include <fstream>

#include "sdai/schema/NameTable.h"
#include "sdai/store/Status.h"

namespace sdai {

namespace {

namespace fs = std::filesystem;

std::unique_ptr<Database> currentDatabase;

fs::path markerOf(const fs::path& folder, std::string_view name) { return folder / (std::string(name) + ".database"); }

// Returns the latest match. Earlier definitions are kept, because models may still use them.
template <class Items, class Matches>
const DefinedSchema* findLatest(const Items& schemas, Matches&& matches) {
    const auto found =
        std::find_if(schemas.rbegin(), schemas.rend(), [&](const auto& schema) { return matches(*schema); });
    return found == schemas.rend() ? nullptr : found->get();
}

std::string_view withoutEdition(std::string_view name) { return name.substr(0, name.find_first_of("_ ")); }

}    // namespace

Database* Database::current() { return currentDatabase.get(); }

Database::Database(fs::path folder, std::string_view name)
    : folder_(std::move(folder)), name_(name), dataRepository_(newHandle()), dictionaryRepository_(newHandle()) {
    add("header_section_schema", headerSchema());
}

// --- schemas ---

void Database::add(std::string_view name, std::shared_ptr<const Schema> schema) const {
    const DefinedSchema* earlierDefinition = findSchema(*schema);
    schemas_.push_back(std::make_unique<const DefinedSchema>(std::string(name), std::move(schema), earlierDefinition));
}

void Database::defineSchema(std::string name, std::string nameInFile, SchemaReader read) {
    unreadSchemas_.push_back({std::move(name), std::move(nameInFile), std::move(read)});
}

void Database::readSchemasNamed(std::string_view name) const {
    const auto hasName = [sought = withoutEdition(name)](const UnreadSchema& schema) {
        return sameName(withoutEdition(schema.name), sought) || sameName(withoutEdition(schema.nameInFile), sought);
    };
    for (auto next = unreadSchemas_.begin();
         (next = std::find_if(next, unreadSchemas_.end(), hasName)) != unreadSchemas_.end();) {
        const UnreadSchema schema = std::move(*next);
        next = unreadSchemas_.erase(next);
        if (std::shared_ptr<const Schema> read = schema.read()) add(schema.name, std::move(read));
    }
}

const DefinedSchema* Database::findSchema(std::string_view name) const {
    const auto findByGivenName = [&] {
        return findLatest(schemas_, [&](const auto& schema) { return sameName(schema.name, name); });
    };
    // Schemas that have been read already come first, for speed: each typed property value needs this look-up.
    if (const DefinedSchema* known = findByGivenName()) return known;
    readSchemasNamed(name);
    if (const DefinedSchema* given = findByGivenName()) return given;
    return findLatest(schemas_, [&](const auto& schema) { return sameName(schema.schema->name(), name); });
}

const DefinedSchema* Database::findSchemaOfFile(std::string_view name) const {
    if (const DefinedSchema* exact = findSchema(name)) return exact;
    return findLatest(schemas_, [&](const auto& schema) {
        return sameName(withoutEdition(schema.schema->name()), withoutEdition(name));
    });
}

const DefinedSchema* Database::findSchema(const Schema& sought) const {
    return findLatest(schemas_, [&](const auto& schema) { return schema.schema.get() == &sought; });
}

const DefinedSchema* Database::findSchema(SdaiSchema id) const {
    return findLatest(schemas_, [&](const auto& schema) { return schema.id == id; });
}

const DefinedSchema* Database::findSchemaOfEntry(std::uint32_t entryId) const {
    return findLatest(schemas_, [&](const auto& schema) { return schema.find(entryId) != nullptr; });
}

const DefinedSchema* Database::findSchemaOfDictionary(SdaiModel dictionary) const {
    return findLatest(schemas_, [&](const auto& schema) { return schema.dictionary == dictionary; });
}

// --- models ---

SdaiModel Database::addOrReplaceModel(std::string_view repository, std::unique_ptr<Model> model) {
    ModelEntry entry{newHandle(), std::string(repository), std::move(model)};
    const SdaiModel id = entry.id;
    const ModelEntry* old = findModelEntry(repository, entry.model->name());
    if (old) {
        models_[old - models_.data()] = std::move(entry);
    } else {
        models_.push_back(std::move(entry));
    }
    return id;
}

const Database::ModelEntry* Database::findModelEntry(std::string_view repository, std::string_view name) const {
    const auto found = std::find_if(models_.begin(), models_.end(), [&](const ModelEntry& entry) {
        return sameName(entry.repository, repository) && sameName(entry.model->name(), name);
    });
    return found == models_.end() ? nullptr : &*found;
}

Model* Database::findModel(std::string_view repository, std::string_view name) const {
    const ModelEntry* entry = findModelEntry(repository, name);
    return entry ? entry->model.get() : nullptr;
}

SdaiModel Database::findModelId(std::string_view repository, std::string_view name) const {
    if (sameName(repository, kDictionaryRepository)) {
        readSchemasNamed(name);
        const DefinedSchema* schema = findLatest(
            schemas_, [&](const auto& candidate) { return sameName(candidate.name + "_DICTIONARY_DATA", name); });
        return schema ? schema->dictionary : 0;
    }
    const ModelEntry* entry = findModelEntry(repository, name);
    return entry ? entry->id : 0;
}

Model* Database::findModel(SdaiModel id) const {
    for (const ModelEntry& entry : models_) {
        if (entry.id == id) return entry.model.get();
    }
    return nullptr;
}

SdaiRepository Database::findRepository(std::string_view name) const {
    if (sameName(name, kDataRepository)) return dataRepository_;
    if (sameName(name, kDictionaryRepository)) return dictionaryRepository_;
    return 0;
}

const char* Database::findRepositoryName(SdaiRepository id) const {
    if (id == dataRepository_) return kDataRepository;
    if (id == dictionaryRepository_) return kDictionaryRepository;
    return nullptr;
}

// --- life cycle ---

int Database::create(const fs::path& folder, std::string_view name) {
    std::error_code failure;
    if (folder.empty()) return sdaiOK;
    if (!fs::is_directory(folder, failure)) return kBadFile;
    const fs::path marker = markerOf(folder, name);
    if (fs::exists(marker, failure)) return kExistsAlready;
    fs::permissions(folder, fs::perms::owner_all, failure);    // no other user may access the database
    if (failure) return kBadFile;
    // If the disk is full, the file stays empty, but still marks the database.
    std::ofstream file(marker);
    if (!file) return kBadFile;
    file << "The models of this database are in memory while it is open.\n";
    return sdaiOK;
}

int Database::open(const fs::path& folder, std::string_view name) {
    if (currentDatabase) return kExistsAlready;
    std::error_code failure;
    if (!folder.empty() && !fs::exists(markerOf(folder, name), failure)) return kBadFile;
    // The current directory may change while the database is open, so the path must be absolute.
    currentDatabase.reset(new Database(folder.empty() ? folder : fs::absolute(folder), name));
    return sdaiOK;
}

int Database::close(std::string_view name) {
    if (!currentDatabase || !sameName(currentDatabase->name_, name)) return kNotOpen;
    currentDatabase.reset();
    return sdaiOK;
}

int Database::remove(const fs::path& folder, std::string_view name) {
    std::error_code failure;
    if (folder.empty()) return sdaiOK;
    if (currentDatabase && fs::equivalent(currentDatabase->folder_, folder, failure)) return kExistsAlready;
    if (!fs::remove(markerOf(folder, name), failure)) return kBadFile;
    fs::remove(folder / "schema.log", failure);
    return sdaiOK;
}

}    // namespace sdai
