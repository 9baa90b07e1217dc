// Text in the form that the toolkit takes and gives: eight bits a character, zero-terminated; or no text at all.
// The empty text is a text.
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
    // Copies the bytes as they are. Null: no text.
    explicit IFCCharBuffer(const char* text) {
        if (text) bytes_ = text;
    }

    bool hasValue() const { return bytes_.has_value(); }
    // Null when there is no text.
    const char* text() const { return bytes_ ? bytes_->c_str() : nullptr; }
    // Reads the bytes as UTF-8; empty when there is no text.
    AString toAString() const { return AString(text()); }

private:
    std::optional<std::string> bytes_;
};
