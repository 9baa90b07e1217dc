// A file on disk that is being read. It is read and not mapped: it may change underneath.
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

    // False when there is no such file, or when it isn't one.
    bool isOpen() const { return size_ != kClosed; }
    std::uint64_t size() const { return isOpen() ? size_ : 0; }

    // As much as there is. Safe from several threads.
    std::size_t read(std::uint64_t offset, char* buffer, std::size_t bytes) const;

    // Why something that is there couldn't be read: the network folder has gone, say. Empty when all was well.
    std::string problem() const;

private:
    static constexpr std::uint64_t kClosed = ~std::uint64_t{0};
    int file_ = -1;
    std::uint64_t size_ = kClosed;
    mutable std::atomic<int> error_ = 0;    // errno
};

}    // namespace sdai
