// Aggregates that are computed, not stored: all instances of an entity, and the referrers that an inverse attribute
// stands for. Their members are instances. Callers can only read them.
#pragma once

#include <cstdint>
#include <deque>
#include <span>
#include <unordered_map>
#include <vector>

#include "sdai/sdai.h"

namespace sdai {

inline constexpr std::uint32_t kFirstComputedAggregateId = 0x8000'0000;

class ComputedAggregates {
public:
    ComputedAggregates();

    // Always returns the same id for an entity and model. The members are always up to date.
    std::uint32_t idOfExtent(SdaiModel model, std::uint16_t entity);

    // Always returns the same id for an instance and attribute. The members are those of the latest call.
    std::uint32_t idOfInverse(SdaiInstance instance, std::uint16_t attribute, std::vector<std::uint32_t> referrers);

    // Returns false if the id isn't valid, or its model or instance is gone.
    bool find(std::uint32_t id, std::span<const std::uint32_t>& members) const;

private:
    struct Entry {
        SdaiModel model;    // 0 for an inverse attribute
        SdaiInstance instance;
        std::uint16_t entityOrAttribute;
        std::vector<std::uint32_t> referrers;
    };

    std::uint32_t idOf(Entry entry);

    std::uint32_t firstId_;
    std::deque<Entry> entries_;
    std::unordered_map<std::uint64_t, std::uint32_t> ids_;    // see idOf for the key
};

}    // namespace sdai
