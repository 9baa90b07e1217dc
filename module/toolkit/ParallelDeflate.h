// Packs a stream on all cores: the best compression takes a second for every ten megabytes of a model on one of them.
//
//   const DeflatedStream packed = deflateOnAllCores(
//       [&](void* buffer, std::size_t size) { return file.read(buffer, size); },
//       [&](const void* data, std::size_t size) { archive.write(data, size); });
//
// The result doesn't depend on the number of cores. Any program that reads deflated data reads it.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>

struct DeflatedStream {
    std::uint64_t sizeBefore = 0;
    std::uint32_t checksum = 0;    // CRC-32 of what was read
};

// `read` fills the buffer unless the stream ends.
DeflatedStream deflateOnAllCores(const std::function<std::size_t(void* buffer, std::size_t size)>& read,
                                 const std::function<void(const void* data, std::size_t size)>& write);
