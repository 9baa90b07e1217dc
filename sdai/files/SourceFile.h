// A file that is being read. It isn't mapped into memory, because it may change at the same time.
#pragma once

#include <atomic>
#include <cstdint>
#include <string>

namespace sdai {

class SourceFile {
public:
    explicit SourceFile(const std::string& name);
    ~SourceFile();
    SourceFile(const SourceFile&) = delete;
    SourceFile& operator=(const SourceFile&) = delete;

    // Returns false if no regular file of this name could be opened.
    bool isOpen() const { return size_ != kClosed; }
    std::uint64_t size() const { return isOpen() ? size_ : 0; }

    // Returns how many bytes were read, which may be fewer at the end of the file or after an error. Thread-safe.
    std::size_t read(std::uint64_t offset, char* buffer, std::size_t bytes) const;

    // Returns why `read` failed, for example because the file's network folder is gone. Empty if it didn't fail.
    std::string problem() const;

private:
    static constexpr std::uint64_t kClosed = ~std::uint64_t{0};
    int file_ = -1;
    std::uint64_t size_ = kClosed;
    mutable std::atomic<int> error_ = 0;    // errno
};

}    // namespace sdai
