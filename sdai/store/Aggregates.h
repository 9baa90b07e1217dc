// Gives callers access to the aggregates in the models, by ids that are only created on demand.
//
// An id stands for a slot (an attribute, or an element of an outer aggregate), and is valid as long as that slot holds
// the aggregate. So nothing has to be updated here when an attribute is overwritten or an instance deleted. The
// capacity of each aggregate is also kept here and not in the models, because only changes need it.
#pragma once

#include <cstdint>
#include <deque>
#include <unordered_set>

#include "sdai/store/Slot.h"

namespace sdai {

// The result of a look-up. Valid until the model is changed, except by Aggregates::add and appendMember, which update
// it.
struct FoundAggregate {
    std::uint32_t id = 0;
    Aggregate* record = nullptr;
    Slot holder;             // where the aggregate is stored; the slot's domain may be unset
    const Domain* domain;    // of the aggregate, not of its elements

    explicit operator bool() const { return record != nullptr; }
    Slot element(std::uint32_t position) const;
};

class Aggregates {
public:
    Aggregates();

    // Returns the id of the slot's aggregate, and assigns one if necessary. The aggregate may be wrapped in a defined
    // type.
    std::uint32_t idOf(const Slot& holder);
    // Returns an empty result if the id isn't valid.
    FoundAggregate find(std::uint32_t id) const;

    // Replaces the slot's value by a new aggregate and returns its id. Arrays have all their elements, unset; others
    // are empty.
    std::uint32_t create(const Slot& holder);
    // Restores the value that the aggregate replaced, unless another one was created since. Returns the status.
    int undoCreate(const FoundAggregate& aggregate);

    // Adds a member: to an array at the first unset position, to a set only if it is new. Returns the status.
    int add(FoundAggregate& aggregate, const tSdaiSelect& record);
    // Appends an unset member to a list, bag or set.
    Slot appendMember(FoundAggregate& aggregate);

    // Unsets the slot that holds the aggregate. A member of an outer list, bag or set is removed instead.
    void remove(const FoundAggregate& aggregate);

private:
    struct Entry {
        std::uint32_t instance;
        std::uint32_t aggregate;    // id of the outer aggregate, or 0
        std::uint32_t position;     // in the outer aggregate
        std::uint32_t capacity;
        std::uint16_t attribute;
        DomainIndex domain;
    };

    Entry& entryOf(std::uint32_t id) { return entries_[id - firstId_]; }
    // Returns false if the set has the value already. Otherwise, the caller must append it.
    bool registerMember(const FoundAggregate& set, Value value);

    std::uint32_t firstId_;
    std::deque<Entry> entries_;    // can be millions; a vector would reserve memory for as many again

    std::uint32_t lastCreated_ = 0;
    Value replacedByLastCreated_;

    // Callers fill one set after the other, so a hash table for the latest one is enough to find duplicates fast.
    std::uint32_t lastSetId_ = 0;
    std::unordered_set<std::uint32_t> membersOfLastSet_;
};

}    // namespace sdai
