// Names that match whatever their case, as EXPRESS and STEP files want it.
//
// A schema holds thousands of small sets of names: its entities, the attributes of each, the literals of each
// enumeration. They share one array of slots and a set is a stretch of it, so that a look-up is a hash and, nearly
// always, one comparison. The names themselves stay with their owner.
//
//   NameTable::Set set = table.makeSet(types.size());
//   for (std::size_t i = 0; i < types.size(); ++i) table.insert(set, types[i].name, i);
//   int found = table.find(set, "ifclabel", [&](int i) { return std::string_view(types[i].name); });
#pragma once

#include <bit>
#include <cstdint>
#include <cstring>
#include <string_view>
#include <vector>

namespace sdai {

// Eight characters, the ASCII letters among them in upper case.
inline std::uint64_t upperCase(std::uint64_t characters) {
    constexpr std::uint64_t kEach = 0x0101010101010101;
    const std::uint64_t low = characters & (kEach * 0x7F);
    const std::uint64_t fromA = low + kEach * (0x80 - 'a');
    const std::uint64_t pastZ = low + kEach * (0x7F - 'z');
    return characters ^ (((fromA ^ pastZ) & ~characters & (kEach * 0x80)) >> 2);
}

// The characters of the name from `at` on, which is a multiple of eight, in upper case. The last eight may overlap
// those before them: that is cheaper than to read a remainder one by one.
inline std::uint64_t upperCaseWord(std::string_view name, std::size_t at) {
    const auto load = [&]<class Word>(Word word, std::size_t from) -> std::uint64_t {
        std::memcpy(&word, name.data() + from, sizeof word);
        return word;
    };
    if (name.size() >= 8) return upperCase(load(std::uint64_t{}, at + 8 <= name.size() ? at : name.size() - 8));
    if (name.size() >= 4) return upperCase(load(std::uint32_t{}, 0) | load(std::uint32_t{}, name.size() - 4) << 32);
    std::uint64_t characters = 0;
    for (char c : name) characters = characters << 8 | static_cast<unsigned char>(c);
    return upperCase(characters);
}

inline std::uint32_t hashName(std::string_view name) {
    std::uint64_t hash = name.size();
    for (std::size_t at = 0; at < name.size(); at += 8) {
        hash = (std::rotl(hash, 23) ^ upperCaseWord(name, at)) * 0x9E3779B97F4A7C15;
    }
    return static_cast<std::uint32_t>(hash >> 32);
}

inline bool sameName(std::string_view a, std::string_view b) {
    if (a.size() != b.size()) return false;
    for (std::size_t at = 0; at < a.size(); at += 8) {
        if (upperCaseWord(a, at) != upperCaseWord(b, at)) return false;
    }
    return true;
}

class NameTable {
public:
    struct Set {
        std::uint32_t first = 0;
        std::uint32_t mask = 0;
    };
    static constexpr std::uint16_t kFree = 0xFFFF;

    // Room for `count` names and no more.
    Set makeSet(std::size_t count) {
        const auto size = static_cast<std::uint32_t>(std::bit_ceil(2 * count + 1));
        const Set set{static_cast<std::uint32_t>(slots_.size()), size - 1};
        slots_.resize(slots_.size() + size, {0, kFree});
        return set;
    }

    void insert(Set set, std::string_view name, std::uint16_t value) {
        const std::uint32_t hash = hashName(name);
        std::uint32_t at = hash;
        while (slots_[set.first + (at & set.mask)].value != kFree) ++at;
        slots_[set.first + (at & set.mask)] = {hash, value};
    }

    // The value of the name, or kFree. `nameOf` gives the name that belongs to a value.
    template <class NameOf>
    std::uint16_t find(Set set, std::string_view name, NameOf&& nameOf) const {
        const std::uint32_t hash = hashName(name);
        for (std::uint32_t at = hash;; ++at) {
            const Slot& slot = slots_[set.first + (at & set.mask)];
            if (slot.value == kFree || (slot.hash == hash && sameName(nameOf(slot.value), name))) return slot.value;
        }
    }

private:
    struct Slot {
        std::uint32_t hash;
        std::uint16_t value;
    };
    std::vector<Slot> slots_;
};

}  // namespace sdai
