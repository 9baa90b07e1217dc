// Names an element of a document, a category, a parameter or a built-in style: they share one space of numbers.
#pragma once

#include <compare>
#include <cstdint>
#include <functional>

// Elements of a document have positive ids, what the host itself defines has negative ones, and -1 is none.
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

// What an export names although no element of the document stands for it.
inline constexpr ElementId kSiteElementId{-14};
inline constexpr ElementId kBuildingElementId{-15};
inline constexpr ElementId kProjectElementId{-16};
