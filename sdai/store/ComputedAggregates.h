// Aggregates that no attribute holds: the instances of an entity, and those that refer to an instance through an
// inverse attribute. Their members are instances, and callers can only read them.
#pragma once

#include <cstdint>
#include <deque>
#include <span>
#include <unordered_map>
#include <vector>

#include "sdai/sdai.h"

namespace sdai {

inline constexpr std::uint32_t kFirstComputedAggregate = 0x8000'0000;

class ComputedAggregates {
public:
    ComputedAggregates();

    // One id an entity and model, however often it is asked for. Its members are always those of the moment.
    std::uint32_t idOfExtent(SdaiModel model, std::uint16_t entity);

    // One id an instance and attribute. Its members are those of the last call.
    std::uint32_t idOfInverse(SdaiInstance instance, std::uint16_t attribute, std::vector<std::uint32_t> referrers);

    // False when the id is none, or its model or instance is gone.
    bool find(std::uint32_t id, std::span<const std::uint32_t>& members) const;

private:
    struct Entry {
        SdaiModel model;    // an extent; 0: an inverse attribute
        SdaiInstance instance;
        std::uint16_t entityOrAttribute;
        std::vector<std::uint32_t> referrers;
    };

    std::uint32_t idOf(Entry subject);

    std::uint32_t firstId_;
    std::deque<Entry> entries_;
    std::unordered_map<std::uint64_t, std::uint32_t> ids_;    // by what the aggregate is about
};

}    // namespace sdai
