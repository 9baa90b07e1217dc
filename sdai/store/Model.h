// One population of a schema, and the store in which every model's instances are found by id.
//
// An instance is sixteen bytes and an array of values, both in arenas that its model owns. Ids are given to models
// some thousand at a time, so that a small table leads from an id to its instance. Files are read by several
// threads that each fill batches of their own; the model takes the batches over in the order of the file.
#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "sdai/schema/Schema.h"
#include "sdai/store/Arena.h"
#include "sdai/store/KnownNames.h"
#include "sdai/store/References.h"
#include "sdai/store/Value.h"

namespace sdai {

// See edmiNumberEntityNames.
extern std::span<const char* const> numberedEntityNames;

struct Instance {
    Value* values;           // one an explicit attribute, in the schema's order
    std::uint32_t stepId;    // its number in a file
    EntityIndex entity;      // kNone: deleted, or never used
    std::uint16_t flags;

    bool exists() const { return entity != kNone; }
    enum Flag : std::uint16_t { kReferencesChanged = 1 };    // see References
};

// Instances in the order of their ids, as a reader makes them. `arena` holds their values and these records.
struct Batch {
    Arena arena;
    Instance* instances = nullptr;
    std::uint32_t count = 0;
    std::uint32_t firstId = 0;    // given by Model::reserve
};

class Model {
public:
    Model(std::string name, std::shared_ptr<const Schema> schema);
    ~Model();
    Model(const Model&) = delete;
    Model& operator=(const Model&) = delete;

    const std::string& name() const { return name_; }
    const Schema& schema() const { return *schema_; }
    // As the schema answers, in less time.
    EntityIndex findEntity(int number) const {
        return static_cast<std::size_t>(number) < numbered_.size() ? numbered_[number] : kNone;
    }
    EntityIndex findEntity(const char* name) {
        return entities_.find(0, name, [&] { return schema_->findEntity(name); });
    }
    FoundAttribute findAttribute(EntityIndex entity, const char* name) {
        return attributes_.find(entity, name, [&] { return schema_->findAttribute(entity, name); });
    }
    Arena& arena() { return arena_; }

    // A new model is open for everything.
    enum class Access : std::uint8_t { Closed, Read, ReadWrite };
    Access access() const { return access_; }
    void setAccess(Access access) {
        access_ = access;
        if (access == Access::Closed) references_.reset();    // as much memory as a fifth of the file
    }

    // --- one at a time: the toolkit's calls ---
    // All attributes unset. The instance gets the next free STEP number; a new model's first one has 1.
    // Throws std::bad_alloc when no id or no memory is left.
    std::uint32_t create(EntityIndex entity);
    // Replaces the value and keeps book of the references; nothing is checked.
    void set(std::uint32_t id, std::uint16_t attribute, Value value);
    // For changes inside an aggregate: what the attribute no longer holds, and what it holds now.
    void noteChange(std::uint32_t id, std::uint16_t attribute, Value removed, Value added);
    // The instance and every reference to it: single values become unset, members leave their aggregates.
    void remove(std::uint32_t id);
    // Who refers to an instance. Built at the first question.
    References& references();
    // Instances of exactly that entity, in the order of their ids. Valid until one is created or deleted.
    const std::vector<std::uint32_t>& extent(EntityIndex entity);

    // --- many at once: the readers ---
    // The first of `count` successive ids, for batches that are adopted in this order. From one thread at a time.
    // Throws std::bad_alloc when no ids are left.
    std::uint32_t reserve(std::uint32_t count);
    void adopt(Batch&& batch);
    // The largest number in use; reading sets it, creating raises it.
    void setLastStepId(std::uint32_t stepId) { lastStepId_ = stepId; }

    // --- all of them: the writers ---
    // In ascending order of ids. Some instances may be deleted: ask Instance::exists.
    struct Page {
        std::uint32_t firstId;
        std::uint32_t count;
        Instance* instances;
        Model* model;
    };
    const std::deque<Page>& pages() const { return pages_; }

private:
    struct Extent {
        std::vector<std::uint32_t> ids;
        bool someDeleted = false;
    };

    void addPage(std::uint32_t firstId, std::uint32_t count, Instance* instances);
    std::uint32_t nextStepId();
    void buildExtents();

    std::string name_;
    std::shared_ptr<const Schema> schema_;
    std::vector<EntityIndex> numbered_;    // by the places of their names in numberedEntityNames
    KnownNames<EntityIndex> entities_;
    KnownNames<FoundAttribute> attributes_;
    Arena arena_;
    std::deque<Page> pages_;
    std::uint32_t room_ = 0;         // ids and records left in the last page
    std::vector<Extent> extents_;    // by entity; empty until somebody asks
    std::unique_ptr<References> references_;
    std::uint32_t lastStepId_ = 0;
    std::vector<std::uint32_t> usedStepIds_;    // only once the numbers have reached their end
    std::uint32_t lastInGaps_ = 0;
    Access access_ = Access::ReadWrite;
};

struct Found {
    Instance* instance = nullptr;
    Model* model = nullptr;
    explicit operator bool() const { return instance != nullptr; }
};

// Ids from here on belong to entries of the dictionary.
inline constexpr std::uint32_t kFirstDictionaryId = 0xD000'0000;

// Ids are given to models in whole units, and the table says for each unit which page has it.
inline constexpr std::uint32_t kUnitBits = 12;
extern Model::Page* pageOfUnit[kFirstDictionaryId >> kUnitBits];

// Empty for an id that names no living instance.
inline Found findInstance(std::uint32_t id) {
    if (id >= kFirstDictionaryId) return {};
    const Model::Page* page = pageOfUnit[id >> kUnitBits];
    if (!page || id - page->firstId >= page->count) return {};
    Instance& instance = page->instances[id - page->firstId];
    if (!instance.exists()) return {};
    return {&instance, page->model};
}

}    // namespace sdai
