// Text that can be written to buffers of the caller.
//
//   char name[260];
//   QelString(entryName).getUTF8(name, sizeof name);
#pragma once

#include "host/base/AString.h"

namespace QelCore {

class QelString : public AString {
public:
    using AString::AString;
    QelString() = default;
    QelString(const AString& text) : AString(text) {}

    // Both return the number of bytes without the terminating zero. The first one throws an exception if `buffer` is
    // too small. It writes nothing, not even the zero, if the text is empty.
    std::size_t getUTF8(char* buffer, std::size_t size) const;
    // Allocates the buffer, which the caller must free with delete[].
    std::size_t getUTF8(char** out) const;

    // Convert a text, and return its new size. All sizes are in bytes. The result doesn't include the terminating zero,
    // which is written as well. The source ends at its first zero, or after `sourceSize` bytes. If `target` is null,
    // nothing is written.
    static std::size_t EncodeUTF8(const char16_t* source, std::size_t sourceSize, char* target, std::size_t targetSize);
    static std::size_t DecodeUTF8(const char* source, std::size_t sourceSize, char16_t* target, std::size_t targetSize);
};

}    // namespace QelCore
