// Compresses a stream on all cores. On one core, the best compression takes a second for ten megabytes of a model.
//
//   const DeflateResult result = deflateOnAllCores(
//       [&](void* buffer, std::size_t size) { return file.read(buffer, size); },
//       [&](const void* data, std::size_t size) { archive.write(data, size); });
//
// The result is ordinary deflated data.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>

struct DeflateResult {
    std::uint64_t uncompressedSize = 0;
    std::uint32_t checksum = 0;    // CRC-32 of the input
};

// `read` must fill the buffer, except at the end of the stream.
DeflateResult deflateOnAllCores(const std::function<std::size_t(void* buffer, std::size_t size)>& read,
                                const std::function<void(const void* data, std::size_t size)>& write);
