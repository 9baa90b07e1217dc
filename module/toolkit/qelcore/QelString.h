// The host's text for those who fill buffers of their own.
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

    // Both return the number of bytes without the zero behind them. The empty text writes nothing into `buffer`; a
    // buffer that is too small gives a QelOverflowException.
    std::size_t getUTF8(char* buffer, std::size_t size) const;
    // Makes the buffer, which the caller frees with delete[].
    std::size_t getUTF8(char** out) const;

    // Sizes are bytes, on both sides; results don't count the zero that is written behind the text. The source ends
    // at a zero or with its size. Without a target the result alone is found.
    static std::size_t EncodeUTF8(const char16_t* source, std::size_t sourceSize, char* target, std::size_t targetSize);
    static std::size_t DecodeUTF8(const char* source, std::size_t sourceSize, char16_t* target, std::size_t targetSize);
};

}    // namespace QelCore
