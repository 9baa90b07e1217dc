// An IFC file for checks, with access to attributes by name, and to the relations of each entity.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "sdai/step/StepReader.h"

namespace valid {

class CheckedFile;

class Entity {
public:
    Entity() = default;
    Entity(const CheckedFile& file, std::uint32_t id) : file_(&file), id_(id) {}

    explicit operator bool() const { return id_ != 0; }
    friend auto operator<=>(const Entity& a, const Entity& b) { return a.id_ <=> b.id_; }
    friend bool operator==(const Entity& a, const Entity& b) { return a.id_ == b.id_; }

    bool is(std::string_view type) const;    // the type or a subtype
    bool isOneOf(std::initializer_list<const char*> types) const;
    const std::string& typeName() const;
    std::string describe() const;    // such as "#45 IfcWall 'Wall 1'"

    // These return an empty value, or 0, if the attribute is unset or doesn't exist. All except `get` also do so if its
    // value is of another kind.
    sdai::Value get(std::string_view attribute) const;
    std::string_view text(std::string_view attribute) const;
    std::string_view literal(std::string_view attribute) const;
    double number(std::string_view attribute) const;
    std::vector<double> numbers(std::string_view attribute) const;
    Entity entity(std::string_view attribute) const;
    std::vector<Entity> entities(std::string_view attribute) const;    // also for a single reference

    const sdai::Instance& instance() const;

private:
    const CheckedFile* file_ = nullptr;
    std::uint32_t id_ = 0;
};

class CheckedFile {
public:
    // Throws a std::runtime_error if the file can't be read at all.
    explicit CheckedFile(const std::string& path);

    const sdai::Schema& schema() const { return read_.data->schema(); }
    std::vector<Entity> all() const;
    std::vector<Entity> all(std::string_view type) const;    // including subtypes
    // Returns the entities of the given type, grouped by the entities to which their `attribute` refers.
    std::map<Entity, std::vector<Entity>> findReferrers(std::string_view type, std::string_view attribute) const;

    void report(const Entity& entity, const std::string& fault) { faults.push_back(entity.describe() + ": " + fault); }
    std::vector<std::string> faults;

private:
    friend class Entity;
    sdai::ReadResult read_;
};

}    // namespace valid
