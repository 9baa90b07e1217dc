// A cache for look-ups by name. Callers use the same few names again and again, and nearly always pass literals. So the
// hash is computed from the address of the name, not from its characters.
#pragma once

#include <cstdint>
#include <cstring>
#include <string>
#include <vector>

namespace sdai {

template <class Answer>
class NameCache {
public:
    // `owner` tells equal names apart, such as the entity of an attribute. `lookUp` is called for unknown names.
    template <class LookUp>
    Answer find(std::uint16_t owner, const char* name, const LookUp& lookUp) {
        Known& known = known_[(owner * 31 + (reinterpret_cast<std::uintptr_t>(name) >> 2)) % kSlots];
        if (known.owner != owner || std::strcmp(known.name.c_str(), name) != 0) known = {owner, lookUp(), name};
        return known.answer;
    }

private:
    static constexpr std::size_t kSlots = 2048;
    struct Known {
        std::uint16_t owner = 0xFFFF;
        Answer answer{};
        std::string name;
    };
    std::vector<Known> known_ = std::vector<Known>(kSlots);
};

}    // namespace sdai
