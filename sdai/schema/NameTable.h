// Finds names regardless of case, because EXPRESS ignores it, and STEP files contain names in upper case.
//
// A schema has hundreds of sets of names: its entities, its types, the attributes of each entity, and the literals of
// each enumeration. Each set is a hash table in a range of one shared array, and a look-up nearly always needs a single
// comparison. The table doesn't store the names, which stay with their owner.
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

// Converts the ASCII letters among eight characters to upper case.
inline std::uint64_t upperCase(std::uint64_t characters) {
    constexpr std::uint64_t kEachByte = 0x0101010101010101;
    const std::uint64_t low = characters & (kEachByte * 0x7F);
    const std::uint64_t fromA = low + kEachByte * (0x80 - 'a');
    const std::uint64_t pastZ = low + kEachByte * (0x7F - 'z');
    return characters ^ (((fromA ^ pastZ) & ~characters & (kEachByte * 0x80)) >> 2);
}

// The first and the last eight characters of a name, which overlap if it is short. With them, a name can be read in
// steps of eight characters: reading the last few one by one would take longer than everything else.
struct NameEnds {
    std::uint64_t first;
    std::uint64_t last;

    explicit NameEnds(std::string_view name) {
        const char* text = name.data();
        const std::size_t size = name.size();
        if (size >= 8) {
            first = load<std::uint64_t>(text);
            last = load<std::uint64_t>(text + size - 8);
        } else if (size >= 4) {
            first = load<std::uint32_t>(text);
            last = load<std::uint32_t>(text + size - 4);
        } else {
            first = last = 0;
            for (char c : name) first = first << 8 | static_cast<unsigned char>(c);
        }
    }

    template <class Word>
    static std::uint64_t load(const char* from) {
        Word word;
        std::memcpy(&word, from, sizeof word);
        return word;
    }
};

// Names that differ only in case have the same hash.
inline std::uint32_t hashName(std::string_view name) {
    constexpr std::uint64_t kHashMultiplier = 0x9E3779B97F4A7C15;
    const NameEnds ends(name);
    std::uint64_t hash = (upperCase(ends.first) + name.size()) * kHashMultiplier;
    for (std::size_t at = 8; at + 8 < name.size(); at += 8) {
        hash = (std::rotl(hash, 32) ^ upperCase(NameEnds::load<std::uint64_t>(name.data() + at))) * kHashMultiplier;
    }
    return static_cast<std::uint32_t>((std::rotl(hash, 32) ^ upperCase(ends.last)) * kHashMultiplier >> 32);
}

// Compares two names, ignoring the case of ASCII letters.
inline bool sameName(std::string_view a, std::string_view b) {
    const auto same = [](std::uint64_t x, std::uint64_t y) { return x == y || upperCase(x) == upperCase(y); };
    if (a.size() != b.size()) return false;
    const NameEnds endsA(a), endsB(b);
    if (!same(endsA.first, endsB.first) || !same(endsA.last, endsB.last)) return false;
    for (std::size_t at = 8; at + 8 < a.size(); at += 8) {
        if (!same(NameEnds::load<std::uint64_t>(a.data() + at), NameEnds::load<std::uint64_t>(b.data() + at)))
            return false;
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

    // Creates a set for up to `count` names.
    Set makeSet(std::size_t count) {
        const auto size = static_cast<std::uint32_t>(std::bit_ceil(2 * count + 1));
        const Set set{static_cast<std::uint32_t>(slots_.size()), size - 1};
        slots_.resize(slots_.size() + size, {0, kFree});
        return set;
    }

    void insert(Set set, std::string_view name, std::uint16_t value) {
        const std::uint32_t hash = hashName(name);
        std::uint32_t probe = hash;
        while (slots_[set.first + (probe & set.mask)].value != kFree) ++probe;
        slots_[set.first + (probe & set.mask)] = {hash, value};
    }

    // Returns the value of the name, or kFree. `nameOf` returns the name that belongs to a value.
    template <class NameOf>
    std::uint16_t find(Set set, std::string_view name, NameOf&& nameOf) const {
        const std::uint32_t hash = hashName(name);
        for (std::uint32_t probe = hash;; ++probe) {
            const Slot& slot = slots_[set.first + (probe & set.mask)];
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

}    // namespace sdai
