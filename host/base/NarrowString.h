// Eight-bit copies of texts, for libraries that take nothing else.
//
//   CharStringWrapper file = convertStringToChar(path);
//   fopen(file, "rb");
#pragma once

#include <string>

#include "host/base/AString.h"

enum class CodePage { Ansi = 0, Utf8 = 65001 };

class NarrowString {
public:
    // Ansi is Windows-1252, with "?" for what it can't hold.
    NarrowString(const AString& text, CodePage codePage);

    const char* c_str() const { return bytes_.c_str(); }
    operator const char*() const { return c_str(); }
    // With the zero at the end.
    std::size_t size() const { return bytes_.size() + 1; }

private:
    std::string bytes_;
};

class CharStringWrapper {
public:
    explicit CharStringWrapper(std::string bytes) : bytes_(std::move(bytes)) {}

    const char* c_str() const { return bytes_.c_str(); }
    operator const char*() const { return c_str(); }

private:
    std::string bytes_;
};

// In UTF-8, which is what folders and files are named in.
CharStringWrapper convertStringToChar(const AString& text);
