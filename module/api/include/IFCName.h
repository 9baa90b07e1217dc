// The name of an attribute, entity or defined type that is passed to the toolkit.
//
// Functions take names as IFCName, so that callers can pass a literal, which costs nothing, or an AString, which is
// converted on the stack: a large file has millions of attributes to read.
//
//   wall.get("ObjectPlacement", placement);
//   wall.get(nameFromATable, placement);
#pragma once

#include <cstddef>

#include "host/base/AString.h"

class IFCName {
public:
    // Refers to the literal. A null pointer becomes a name that nothing has.
    IFCName(const char* literal) : text_(literal ? literal : "") {}

    // Keeps the low byte of each character: names are ASCII.
    IFCName(const AString& name) : text_(narrowed_) {
        // Texts that are too long for the buffer can't be names in a schema, so they become empty.
        const std::size_t length = name.size() < sizeof narrowed_ ? name.size() : 0;
        for (std::size_t i = 0; i < length; ++i) narrowed_[i] = static_cast<char>(name[i]);
        narrowed_[length] = 0;
    }

    // text_ may point into the object itself.
    IFCName(const IFCName&) = delete;
    IFCName& operator=(const IFCName&) = delete;

    const char* text() const { return text_; }

private:
    const char* text_;
    char narrowed_[128];
};
