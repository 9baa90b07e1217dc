#include "sdai/step/StepFileBuffer.h"

#include <algorithm>
#include <cstring>

namespace sdai {

void StepFileBuffer::load(std::uint64_t offset, std::size_t bytes) {
    size_ = 0;
    offset_ = offset;
    append(bytes);
}

bool StepFileBuffer::extend(std::size_t limit) {
    if (reachesEnd_ || size_ >= limit) return false;
    return append(std::max<std::size_t>(size_, 4096)) != 0;
}

// Appends the next bytes. The file may grow or shrink meanwhile, so this never reads beyond its original size, and
// stops if nothing is left.
std::size_t StepFileBuffer::append(std::size_t bytes) {
    const std::uint64_t next = offset_ + size_;
    bytes = std::min<std::uint64_t>(bytes, file_.size() - std::min(next, file_.size()));
    reserve(size_ + bytes);
    const std::size_t got = file_.read(next, text_.get() + size_, bytes);
    size_ += got;
    std::memset(text_.get() + size_, 0, StepLexer::kPadding);
    reachesEnd_ = got < bytes || next + got >= file_.size();
    return got;
}

void StepFileBuffer::reserve(std::size_t bytes) {
    if (text_ && bytes <= capacity_) return;
    std::unique_ptr<char[]> text(new char[bytes + StepLexer::kPadding]);    // make_unique would clear it
    if (size_) std::memcpy(text.get(), text_.get(), size_);
    text_ = std::move(text);
    capacity_ = bytes;
}

}    // namespace sdai
