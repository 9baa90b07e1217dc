#include "tests/valid/CheckedFile.h"

#include <minizip/unzip.h>
#include <unistd.h>

#include <algorithm>
#include <cctype>
#include <filesystem>
#include <fstream>
#include <memory>
#include <sstream>
#include <stdexcept>

#include "sdai/xml/XmlReader.h"
#include "tests/SourceTree.h"

namespace valid {

using sdai::Value;

// --- Entity ----------------------------------------------------------------------------------------------------------

const sdai::Instance& Entity::instance() const { return *sdai::findInstance(id_).instance; }

static const sdai::Entity& typeOf(const Entity& entity, const CheckedFile& file) {
    return file.schema().entities()[entity.instance().entity];
}

bool Entity::is(std::string_view type) const {
    if (!*this) return false;
    const sdai::EntityIndex index = file_->schema().findEntity(type);    // an older schema may lack it
    return index != sdai::kNone && file_->schema().isKindOf(instance().entity, index);
}

bool Entity::isOneOf(std::initializer_list<const char*> types) const {
    return std::ranges::any_of(types, [&](const char* type) { return is(type); });
}

const std::string& Entity::typeName() const { return typeOf(*this, *file_).name; }

std::string Entity::describe() const {
    if (!*this) return "nothing";
    std::string text = '#' + std::to_string(instance().stepId) + ' ' + typeName();
    if (const std::string_view name = this->text("Name"); !name.empty()) text += " '" + std::string(name) + '\'';
    return text;
}

Value Entity::get(std::string_view attribute) const {
    if (!*this) return {};
    const std::uint16_t index = file_->schema().findAttribute(instance().entity, attribute).explicitIndex;
    if (index == sdai::kNone) return {};
    const Value value = instance().values[index];
    return value.kind() == Value::Kind::Typed ? value.asTyped()->value : value;
}

std::string_view Entity::text(std::string_view attribute) const {
    const Value value = get(attribute);
    return value.kind() == Value::Kind::Text ? value.asText() : std::string_view();
}

std::string_view Entity::literal(std::string_view attribute) const {
    const Value value = get(attribute);
    if (value.kind() != Value::Kind::Enumeration) return {};
    const sdai::Schema& schema = file_->schema();
    const std::uint16_t index = schema.findAttribute(instance().entity, attribute).explicitIndex;
    const sdai::Domain& domain = schema.domain(typeOf(*this, *file_).attributes[index].domain);
    return schema.types()[domain.base].literals[value.asEnumeration()];
}

static double asNumber(Value value) {
    return value.kind() == Value::Kind::Integer ? static_cast<double>(value.asInteger())
           : value.kind() == Value::Kind::Real  ? value.asReal()
                                                : 0;
}

double Entity::number(std::string_view attribute) const { return asNumber(get(attribute)); }

std::vector<double> Entity::numbers(std::string_view attribute) const {
    std::vector<double> found;
    const Value value = get(attribute);
    if (value.kind() != Value::Kind::Aggregate) return found;
    for (const Value element : value.asAggregate()->elements()) found.push_back(asNumber(element));
    return found;
}

std::vector<Entity> Entity::entities(std::string_view attribute) const {
    std::vector<Entity> found;
    sdai::forEachReference(get(attribute), [&](std::uint32_t id) { found.emplace_back(*file_, id); });
    return found;
}

Entity Entity::entity(std::string_view attribute) const {
    const Value value = get(attribute);
    return value.kind() == Value::Kind::Instance ? Entity(*file_, value.asInstance()) : Entity();
}

// --- CheckedFile -----------------------------------------------------------------------------------------------------

static std::shared_ptr<const sdai::Schema> findSchema(std::string_view name) {
    sdai::SchemaDiagnostics diagnostics;
    if (name.starts_with("IFC2X3")) return sdai::loadSchema(inSourceTree("EDM/IFC2X3_TC1.exp"), diagnostics);
    if (name.starts_with("IFC2X2")) return sdai::loadSchema(inSourceTree("EDM/IFC2X2_ADD1.exp"), diagnostics);
    if (name.starts_with("IFC2X") || name.starts_with("IFC20"))
        return sdai::loadSchema(inSourceTree("EDM/IFC2X_PROXY.exp"), diagnostics);
    return nullptr;
}

static bool endsIn(const std::string& path, std::string_view lowerCaseEnding) {
    return path.size() >= lowerCaseEnding.size() &&
           std::equal(lowerCaseEnding.rbegin(), lowerCaseEnding.rend(), path.rbegin(),
                      [](char a, unsigned char b) { return a == std::tolower(b); });
}

// Extracts the first file of an archive into the temporary folder, and returns the path of that file, which the caller
// must delete.
static std::string unpack(const std::string& path) {
    const std::unique_ptr<void, int (*)(unzFile)> archive(unzOpen64(path.c_str()), unzClose);
    char name[1000] = "";
    if (!archive || unzGoToFirstFile(archive.get()) ||
        unzGetCurrentFileInfo64(archive.get(), nullptr, name, sizeof name - 1, nullptr, 0, nullptr, 0) ||
        unzOpenCurrentFile(archive.get()))
        throw std::runtime_error(path + " can't be unpacked");
    const std::string unpackedFile =
        std::filesystem::temp_directory_path() /
        ("check-" + std::to_string(getpid()) + std::filesystem::path(name).extension().string());
    std::ofstream target(unpackedFile, std::ios::binary);
    char buffer[1 << 16];
    for (int size; (size = unzReadCurrentFile(archive.get(), buffer, sizeof buffer)) > 0;) target.write(buffer, size);
    return unpackedFile;
}

static int readFile(const std::string& path, sdai::FileLog& log, sdai::ReadResult& result) {
    if (endsIn(path, "zip")) {
        const std::string unpackedFile = unpack(path);
        const int refusal = readFile(unpackedFile, log, result);
        std::filesystem::remove(unpackedFile);
        return refusal;
    }
    const sdai::ReadOptions options{.threads = 4};
    if (!endsIn(path, "xml")) return sdai::readStepFile(path, "data", findSchema, options, log, result);
    int refusal = 0;
    for (const char* schema : {"IFC2X3", "IFC2X2", "IFC2X"}) {
        log = sdai::FileLog("");    // drops the errors of the other schemas
        if (!(refusal = sdai::readXmlFile(path, "data", findSchema(schema), options, log, result))) return 0;
    }
    return refusal;
}

CheckedFile::CheckedFile(const std::string& path) {
    sdai::FileLog log("");
    if (readFile(path, log, read_)) throw std::runtime_error(path + " can't be read. " + log.lastError());
    std::istringstream lines(log.text());
    // The log also has a line with the number of instances.
    for (std::string line; std::getline(lines, line);)
        if (!line.empty() && line.find(" instances of ") == line.npos) faults.push_back(line);
}

std::vector<Entity> CheckedFile::all() const { return all(""); }

std::vector<Entity> CheckedFile::all(std::string_view type) const {
    const sdai::EntityIndex index = schema().findEntity(type);
    std::vector<Entity> found;
    if (index == sdai::kNone && !type.empty()) return found;
    for (const sdai::Model::Page& page : read_.data->pages())
        for (std::uint32_t i = 0; i < page.count; ++i)
            if (page.instances[i].exists() && (type.empty() || schema().isKindOf(page.instances[i].entity, index)))
                found.emplace_back(*this, page.firstId + i);
    return found;
}

std::map<Entity, std::vector<Entity>> CheckedFile::findReferrers(std::string_view type,
                                                                 std::string_view attribute) const {
    std::map<Entity, std::vector<Entity>> found;
    for (const Entity& referrer : all(type))
        for (const Entity& target : referrer.entities(attribute)) found[target].push_back(referrer);
    return found;
}

}    // namespace valid
