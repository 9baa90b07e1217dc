// One attribute value or one element of an aggregate, in eight bytes.
//
// A double is stored as it is. Everything else uses bit patterns of "not a number", which files can't contain: sixteen
// bits for the type, and forty-eight for the value itself or the address of its record in the model's arena.
#pragma once

#include <bit>
#include <cstdint>
#include <span>
#include <string_view>

#include "sdai/store/Arena.h"

namespace sdai {

struct Aggregate;
struct TypedValue;

class Value {
public:
    enum class Kind : std::uint16_t {
        Real = 0,    // the highest sixteen bits of a double can have any value except those below
        Unset = 0xFFF1,
        Integer = 0xFFF2,        // 48 bits, signed
        Logical = 0xFFF3,        // 0 false, 1 unknown, 2 true; also for booleans
        Enumeration = 0xFFF4,    // index of the literal in the declared enumeration
        Instance = 0xFFF5,       // id; while a file is being read, its number in the file
        Text = 0xFFF6,
        Binary = 0xFFF7,    // text of hexadecimal digits, as in a STEP file
        Aggregate = 0xFFF8,
        Typed = 0xFFF9,    // a value with its defined type, in a select
    };
    static constexpr std::int64_t kLargestInteger = (std::int64_t{1} << 47) - 1;

    constexpr Value() : bits_(pack(Kind::Unset, 0)) {}
    static constexpr Value real(double finite) { return Value(std::bit_cast<std::uint64_t>(finite)); }
    static constexpr Value integer(std::int64_t v) { return Value(pack(Kind::Integer, static_cast<std::uint64_t>(v))); }
    static constexpr Value logical(int v) { return Value(pack(Kind::Logical, static_cast<std::uint64_t>(v))); }
    static constexpr Value enumeration(std::uint32_t literal) { return Value(pack(Kind::Enumeration, literal)); }
    static constexpr Value instance(std::uint32_t id) { return Value(pack(Kind::Instance, id)); }
    static Value text(std::string_view utf8, Arena& arena) { return Value(pack(Kind::Text, copyText(utf8, arena))); }
    static Value binary(std::string_view hex, Arena& arena) { return Value(pack(Kind::Binary, copyText(hex, arena))); }
    static Value aggregate(Aggregate* record) { return Value(pack(Kind::Aggregate, address(record))); }
    static Value typed(TypedValue* record) { return Value(pack(Kind::Typed, address(record))); }

    constexpr Kind kind() const {
        const auto tag = static_cast<std::uint16_t>(bits_ >> 48);
        return tag >= 0xFFF1 ? static_cast<Kind>(tag) : Kind::Real;
    }
    constexpr bool isSet() const { return kind() != Kind::Unset; }

    constexpr double asReal() const { return std::bit_cast<double>(bits_); }
    constexpr std::int64_t asInteger() const { return static_cast<std::int64_t>(bits_ << 16) >> 16; }
    constexpr int asLogical() const { return static_cast<int>(payload()); }
    constexpr std::uint32_t asEnumeration() const { return static_cast<std::uint32_t>(payload()); }
    constexpr std::uint32_t asInstance() const { return static_cast<std::uint32_t>(payload()); }
    std::string_view asText() const {    // for Text and Binary; zero-terminated
        const char* record = reinterpret_cast<const char*>(payload());
        return {record + sizeof(std::uint32_t), *reinterpret_cast<const std::uint32_t*>(record)};
    }
    Aggregate* asAggregate() const { return reinterpret_cast<Aggregate*>(payload()); }
    TypedValue* asTyped() const { return reinterpret_cast<TypedValue*>(payload()); }

    // Compares texts, aggregates and typed values by address.
    friend constexpr bool operator==(Value a, Value b) { return a.bits_ == b.bits_; }

private:
    explicit constexpr Value(std::uint64_t bits) : bits_(bits) {}
    static constexpr std::uint64_t pack(Kind tag, std::uint64_t payload) {
        return (static_cast<std::uint64_t>(tag) << 48) | (payload & 0xFFFF'FFFF'FFFF);
    }
    static std::uint64_t address(const void* record) { return reinterpret_cast<std::uint64_t>(record); }
    static std::uint64_t copyText(std::string_view text, Arena& arena);
    constexpr std::uint64_t payload() const { return bits_ & 0xFFFF'FFFF'FFFF; }

    std::uint64_t bits_;
};

// A list, set, bag or array. Its elements follow this record in memory. Callers of the API refer to it by its id, for
// which the class Aggregates keeps the capacity and the location.
struct Aggregate {
    std::uint32_t count;
    std::uint32_t id;    // 0 until a caller needs one

    std::span<Value> elements() { return {reinterpret_cast<Value*>(this + 1), count}; }
    std::span<const Value> elements() const { return {reinterpret_cast<const Value*>(this + 1), count}; }

    // Creates an aggregate whose elements are all unset.
    static Aggregate* create(std::uint32_t count, Arena& arena);
};

struct TypedValue {
    std::uint32_t type;    // index in Schema::types()
    Value value;           // if a STEP file nests types, only one of them is kept
};

// Returns whether a text looks like ".NAME.". Literals that their enumeration doesn't have are stored as such texts.
bool isUnknownLiteral(std::string_view text);

// Calls visit(id) for each instance that the value refers to, also inside aggregates.
template <class Visit>
void forEachReference(Value value, Visit&& visit) {
    switch (value.kind()) {
        case Value::Kind::Instance: visit(value.asInstance()); break;
        case Value::Kind::Typed: forEachReference(value.asTyped()->value, visit); break;
        case Value::Kind::Aggregate:
            for (Value element : value.asAggregate()->elements()) forEachReference(element, visit);
            break;
        default: break;
    }
}

}    // namespace sdai
