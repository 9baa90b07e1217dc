// Identifies an element of a document, or a built-in item such as a category or a parameter.
#pragma once

#include <compare>
#include <cstdint>
#include <functional>

// Elements of a document have positive ids, and built-in items have ids below -1. -1 means none.
class ElementId {
public:
    constexpr ElementId() = default;
    constexpr explicit ElementId(std::int32_t value) : value_(value) {}

    constexpr std::int32_t asInt() const { return value_; }
    constexpr bool isValid() const { return value_ != -1; }
    constexpr bool isBuiltIn() const { return value_ < -1; }

    friend constexpr auto operator<=>(const ElementId&, const ElementId&) = default;

private:
    std::int32_t value_ = -1;
};

template <>
struct std::hash<ElementId> {
    std::size_t operator()(ElementId id) const noexcept { return std::hash<std::int32_t>()(id.asInt()); }
};

inline constexpr ElementId kNoElement{};

// Ids for the project, its site and its building. No element has them.
inline constexpr ElementId kSiteElementId{-14};
inline constexpr ElementId kBuildingElementId{-15};
inline constexpr ElementId kProjectElementId{-16};
