// An optional text in the toolkit's format: 8-bit characters, terminated by zero. An empty text is a value.
//
//   IFCCharBuffer file(path);                 // UTF-8
//   std::ifstream stream(file.text());
#pragma once

#include <optional>
#include <string>

#include "host/base/AString.h"

class IFCCharBuffer {
public:
    IFCCharBuffer() = default;
    explicit IFCCharBuffer(const AString& text) : bytes_(text.toUtf8()) {}
    // Copies the bytes unchanged. Null means no text.
    explicit IFCCharBuffer(const char* text) {
        if (text) bytes_ = text;
    }

    bool hasValue() const { return bytes_.has_value(); }
    // Null if there is no text.
    const char* text() const { return bytes_ ? bytes_->c_str() : nullptr; }
    // Interprets the bytes as UTF-8. Empty if there is no text.
    AString toAString() const { return AString(text()); }

private:
    std::optional<std::string> bytes_;
};
