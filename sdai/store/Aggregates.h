// The aggregates in the models, as callers hold them: by ids that are given on demand.
//
// An id stands for a place, an attribute or an element of an outer aggregate, and is good as long as that place
// holds the aggregate which got the id. So nobody needs to be told when an attribute is overwritten or an instance
// deleted. What only changes need is kept here, beside the models: the room behind the elements.
#pragma once

#include <cstdint>
#include <deque>
#include <unordered_set>

#include "sdai/store/Slot.h"

namespace sdai {

class Aggregates {
public:
    Aggregates();

    // An aggregate that was looked up. Good until the next change by others.
    struct Found {
        std::uint32_t id = 0;
        Aggregate* record = nullptr;
        Slot holder;             // where it hangs; the domain below says what may stand there
        const Domain* domain;    // the aggregate's, not that of its elements

        explicit operator bool() const { return record != nullptr; }
        Slot element(std::uint32_t position) const;
    };

    // For a slot that holds an aggregate, bare or under the name of its type.
    std::uint32_t idOf(const Slot& holder);
    // Empty when the id is none or has died.
    Found find(std::uint32_t id) const;

    // An aggregate without members, or an array with all its positions, in the place of what the slot holds.
    std::uint32_t create(const Slot& holder);
    // Puts that back, as long as no other was created since. Gives the status.
    int undoCreate(const Found& aggregate);

    // Adds a member: in an array at the first free position, in a set only if it isn't there yet. Gives the status.
    int add(Found& aggregate, const tSdaiSelect& record);
    // Adds an empty place to a list, bag or set.
    Slot extend(Found& aggregate);

    // The place that held it becomes unset; the members of an outer aggregate close ranks.
    void remove(const Found& aggregate);

private:
    struct Entry {
        std::uint32_t instance;
        std::uint32_t aggregate;    // the outer one; 0: none
        std::uint32_t position;     // in the outer one
        std::uint32_t room;         // elements that fit behind the record
        std::uint16_t attribute;
        DomainIndex domain;
    };

    Entry& entryOf(std::uint32_t id) { return entries_[id - firstId_]; }
    bool isMember(const Found& set, Value value);

    std::uint32_t firstId_;
    std::deque<Entry> entries_;    // often millions, and a vector would leave room for as many again

    std::uint32_t lastCreated_ = 0;
    Value replacedByLast_;

    // Sets are filled one after the other, so the members of the last one are enough to find duplicates at once.
    std::uint32_t lastSet_ = 0;
    std::unordered_set<std::uint32_t> membersOfLastSet_;
};

}    // namespace sdai
