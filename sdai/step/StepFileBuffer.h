// The part of a STEP file that a thread has in memory.
#pragma once

#include <cstdint>
#include <memory>

#include "sdai/files/SourceFile.h"
#include "sdai/step/StepLexer.h"

namespace sdai {

class StepFileBuffer {
public:
    explicit StepFileBuffer(const SourceFile& file) : file_(file) {}

    // Loads the file from `offset` on. Like `extend`, this invalidates pointers into the buffer.
    void load(std::uint64_t offset, std::size_t bytes);

    // Loads more of the file. Returns false if there is no more, or if the buffer has `limit` bytes already.
    bool extend(std::size_t limit);

    const char* begin() const { return text_.get(); }
    const char* end() const { return text_.get() + size_; }
    std::uint64_t offsetOf(const char* at) const { return offset_ + static_cast<std::uint64_t>(at - begin()); }
    const char* at(std::uint64_t offset) const { return begin() + (offset - offset_); }
    bool reachesEnd() const { return reachesEnd_; }

private:
    std::size_t append(std::size_t bytes);
    void reserve(std::size_t bytes);

    const SourceFile& file_;
    std::uint64_t offset_ = 0;
    std::unique_ptr<char[]> text_;    // followed by the zeros that the lexer needs
    std::size_t size_ = 0;
    std::size_t capacity_ = 0;
    bool reachesEnd_ = false;
};

}    // namespace sdai
