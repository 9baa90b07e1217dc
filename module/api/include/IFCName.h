// The name of an attribute, an entity or a defined type on its way to the toolkit.
//
// Functions take one where they want a name, so that callers write a literal, which costs nothing, or pass the
// application's string, which is narrowed on the stack: names are read millions of times in a large file.
//
//   wall.get("ObjectPlacement", placement);
//   wall.get(nameFromATable, placement);
#pragma once

#include <cstddef>

#include "host/base/AString.h"

class IFCName {
public:
    // Refers to the literal; a null pointer is a name that nothing has.
    IFCName(const char* literal) : text_(literal ? literal : "") {}

    // Keeps the low byte of each character: names are ASCII.
    IFCName(const AString& name) : text_(narrowed_) {
        // Nothing has a name that doesn't fit.
        const std::size_t length = name.size() < sizeof narrowed_ ? name.size() : 0;
        for (std::size_t i = 0; i < length; ++i) narrowed_[i] = static_cast<char>(name[i]);
        narrowed_[length] = 0;
    }

    // It may point into itself.
    IFCName(const IFCName&) = delete;
    IFCName& operator=(const IFCName&) = delete;

    const char* text() const { return text_; }

private:
    const char* text_;
    char narrowed_[128];
};
