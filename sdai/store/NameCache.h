// A cache for look-ups by name. Callers use the same few names again and again, and nearly always pass string literals.
// So the hash is computed from the address of the name, not from its characters.
#pragma once

#include <cstdint>
#include <cstring>
#include <string>
#include <vector>

namespace sdai {

template <class Answer>
class NameCache {
public:
    // `owner` tells equal names apart: for the name of an attribute, it is the entity. `lookUp` is called for names
    // that aren't in the cache.
    template <class LookUp>
    Answer find(std::uint16_t owner, const char* name, const LookUp& lookUp) {
        Entry& entry = entries_[(owner * 31 + (reinterpret_cast<std::uintptr_t>(name) >> 2)) % kSlots];
        if (entry.owner != owner || std::strcmp(entry.name.c_str(), name) != 0) entry = {owner, lookUp(), name};
        return entry.answer;
    }

private:
    static constexpr std::size_t kSlots = 2048;
    struct Entry {
        std::uint16_t owner = 0xFFFF;
        Answer answer{};
        std::string name;
    };
    std::vector<Entry> entries_ = std::vector<Entry>(kSlots);
};

}    // namespace sdai
