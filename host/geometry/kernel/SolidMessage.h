// Converts solids to bytes for the solid-kernel program, and back. A face that comes back has the same history,
// appearance and surface object as the face it was made from.
//
//   MessageWriter request;
//   SurfaceTable surfaces;
//   if (!writeSolid(solid, surfaces, request)) return kSolidFailed;
//
// The reader needs a table, too. Both grow in the same order, so a number means the same surface on both sides.
#pragma once

#include <cstring>
#include <unordered_map>

#include "host/geometry/solids/Geometry.h"

class MessageWriter {
public:
    template <class Value>
    void add(const Value& value) {
        addList(std::span(&value, 1));
    }
    template <class Value, std::size_t extent>
    void addList(std::span<const Value, extent> values) {
        static_assert(std::is_trivially_copyable_v<Value>);
        const auto* bytes = reinterpret_cast<const char*>(values.data());
        bytes_.insert(bytes_.end(), bytes, bytes + values.size_bytes());
    }
    template <class Value>
    void addListWithSize(const std::vector<Value>& values) {
        add(values.size()), addList(std::span(values));
    }

    std::span<const char> getBytes() const { return bytes_; }

private:
    std::vector<char> bytes_;
};

// Reads the values of a message. Past its end, and after an invalid value, it returns default values.
class MessageReader {
public:
    explicit MessageReader(std::span<const char> bytes) : remaining_(bytes) {}

    template <class Value>
    Value read() {
        static_assert(std::is_trivially_copyable_v<Value>);
        Value value{};
        if (remaining_.size() < sizeof value) {
            setDamaged();
            return value;
        }
        std::memcpy(static_cast<void*>(&value), remaining_.data(), sizeof value);
        remaining_ = remaining_.subspan(sizeof value);
        return value;
    }
    // Reads values that were written by addListWithSize.
    template <class Value>
    std::vector<Value> readListWithSize() {
        std::vector<Value> values;
        const auto count = read<std::size_t>();
        if (count > remaining_.size() / sizeof(Value)) {
            setDamaged();
            return values;
        }
        values.reserve(count);
        for (std::size_t i = 0; i < count; ++i) values.push_back(read<Value>());
        return values;
    }

    // Whether values were missing or invalid.
    bool isDamaged() const { return isDamaged_; }
    void setDamaged() { isDamaged_ = true, remaining_ = {}; }

private:
    std::span<const char> remaining_;
    bool isDamaged_ = false;
};

// Numbers surfaces, so that each is sent only once.
class SurfaceTable {
public:
    using Entry = std::shared_ptr<const Surface>;

    void add(Entry surface) {
        numbers_.emplace(surface.get(), static_cast<int>(surfaces_.size()));
        surfaces_.push_back(std::move(surface));
    }
    int size() const { return static_cast<int>(surfaces_.size()); }
    const Entry& operator[](int number) const { return surfaces_[number]; }
    // Returns the number of a surface, or size() if it is new.
    int find(const Entry& surface) const {
        const auto found = numbers_.find(surface.get());
        return found == numbers_.end() ? size() : found->second;
    }

private:
    std::vector<Entry> surfaces_;
    std::unordered_map<const Surface*, int> numbers_;
};

// Writes a solid. Returns false if it has polylines or polycurves, which the kernel doesn't know.
bool writeSolid(const Geometry& solid, SurfaceTable& surfaces, MessageWriter& message);

// Reads a solid into `solid`, which must be empty. Returns false if the message is damaged; `solid` is unusable then.
bool readSolid(MessageReader& message, SurfaceTable& surfaces, Geometry& solid);
