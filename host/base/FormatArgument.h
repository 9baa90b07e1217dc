// An argument of AString::format. It only refers to its text, so it must not outlive the call.
#pragma once

#include <concepts>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>

class AString;

class FormatArgument {
public:
    FormatArgument(const AString& text);
    FormatArgument(std::string_view utf8) : value_(utf8) {}
    FormatArgument(const std::string& utf8) : value_(std::string_view(utf8)) {}
    FormatArgument(const char* utf8) : value_(std::string_view(utf8 ? utf8 : "")) {}
    FormatArgument(char character) : value_(static_cast<char16_t>(static_cast<unsigned char>(character))) {}
    FormatArgument(char16_t character) : value_(character) {}
    template <std::floating_point Number>
    FormatArgument(Number value) : value_(static_cast<double>(value)) {}
    template <std::signed_integral Number>
    FormatArgument(Number value) : value_(static_cast<long long>(value)) {}
    template <std::unsigned_integral Number>
    FormatArgument(Number value) : value_(static_cast<unsigned long long>(value)) {}
    template <class Enum>
    requires std::is_enum_v<Enum>
    FormatArgument(Enum value) : FormatArgument(static_cast<std::underlying_type_t<Enum>>(value)) {}

    using Value = std::variant<std::u16string_view, std::string_view, char16_t, long long, unsigned long long, double>;
    const Value& value() const { return value_; }
    bool isNumber() const { return value_.index() > 2; }

private:
    Value value_;
};
