/*
 * Converts between UTF-8 and UTF-16 and writes the result to a buffer of the caller or a new one.
 * The whole result is built in a string first, and copyToBuffer checks its size before it copies,
 * so a target that is too small stays untouched.
 */
#include "module/toolkit/qelcore/QelString.h"

#include "host/base/Utf8.h"
#include "module/toolkit/qelcore/QelExceptions.h"

namespace QelCore {

namespace {

// Copies the text and a terminating zero to the target, unless that is null. Returns the size of the text in bytes.
template <class Unit>
std::size_t copyToBuffer(const std::basic_string<Unit>& text, Unit* target, std::size_t targetSize,
                         const FunctionId& caller = std::source_location::current()) {
    // Three UTF-16 units give 6 here and need a target of 8 bytes, zero included.
    const std::size_t size = text.size() * sizeof(Unit);
    if (!target) return size;
    if (size + sizeof(Unit) > targetSize) throw QelOverflowException("Buffer too small", caller);
    std::copy_n(text.c_str(), text.size() + 1, target);
    return size;
}

}    // namespace

std::size_t QelString::EncodeUTF8(const char16_t* source, std::size_t sourceSize, char* target,
                                  std::size_t targetSize) {
    // The division drops an odd last byte. Without a zero in the source, find returns npos and
    // substr keeps everything.
    const std::u16string_view units(source, sourceSize / sizeof(char16_t));
    std::string utf8;
    appendUtf8(units.substr(0, units.find(u'\0')), utf8);
    return copyToBuffer(utf8, target, targetSize);
}

std::size_t QelString::DecodeUTF8(const char* source, std::size_t sourceSize, char16_t* target,
                                  std::size_t targetSize) {
    const std::string_view utf8(source, sourceSize);
    std::u16string units;
    appendUtf16(utf8.substr(0, utf8.find('\0')), units);
    return copyToBuffer(units, target, targetSize);
}

std::size_t QelString::getUTF8(char* buffer, std::size_t size) const {
    if (empty()) return 0;
    // Checked here because copyToBuffer takes a null target as a mere question for the size.
    if (!buffer || size == 0) throw QelInvalidArgumentException("No output buffer provided");
    return copyToBuffer(toUtf8(), buffer, size);
}

std::size_t QelString::getUTF8(char** out) const {
    if (!out) throw QelInvalidArgumentException("No output buffer provided");
    const std::string utf8 = toUtf8();
    *out = new char[utf8.size() + 1];
    // The size fits exactly, so this can't throw and leave the new buffer without an owner.
    return copyToBuffer(utf8, *out, utf8.size() + 1);
}

}    // namespace QelCore
