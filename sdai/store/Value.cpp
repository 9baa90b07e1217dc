#include "sdai/store/Value.h"

#include <algorithm>
#include <cstring>
#include <limits>
#include <memory>
#include <new>

namespace sdai {

// Stores a text as its length, its bytes and a zero.
std::uint64_t Value::copyText(std::string_view text, Arena& arena) {
    if (text.size() > std::numeric_limits<std::uint32_t>::max()) throw std::bad_alloc();
    const auto length = static_cast<std::uint32_t>(text.size());
    char* record = static_cast<char*>(arena.allocate(sizeof length + text.size() + 1));
    std::memcpy(record, &length, sizeof length);
    if (!text.empty()) std::memcpy(record + sizeof length, text.data(), text.size());
    record[sizeof length + text.size()] = '\0';
    return address(record);
}

Aggregate* Aggregate::create(std::uint32_t count, Arena& arena) {
    void* memory = arena.allocate(sizeof(Aggregate) + std::size_t{count} * sizeof(Value));
    auto* aggregate = new (memory) Aggregate{count, 0};
    std::uninitialized_default_construct_n(reinterpret_cast<Value*>(aggregate + 1), count);
    return aggregate;
}

bool isUnknownLiteral(std::string_view text) {
    const auto isNameCharacter = [](char c) {
        return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9') || c == '_';
    };
    return text.size() > 2 && text.front() == '.' && text.back() == '.' &&
           std::all_of(text.begin() + 1, text.end() - 1, isNameCharacter);
}

}    // namespace sdai
