// The stream is split into blocks that are compressed in parallel. Each block uses the text before it as a dictionary,
// so that splitting costs hardly any compression, and ends at a byte boundary, so that the blocks can be concatenated.
#include "module/toolkit/ParallelDeflate.h"

#include <zlib.h>

#include <algorithm>
#include <memory>
#include <new>
#include <vector>

#include "sdai/store/Parallel.h"

namespace {

constexpr std::size_t kBlockSize = 512 << 10;
constexpr std::size_t kWindowSize = 32 << 10;    // how far back deflated data can refer

struct Block {
    std::vector<unsigned char> packed;
    std::size_t uncompressedSize;
    std::uint32_t checksum;
};

// Compresses the data from `begin` to `end`. The dictionary is in front of it.
void packBlock(unsigned char* begin, unsigned char* end, std::size_t dictionarySize, bool isLast, Block& block) {
    z_stream stream{};
    if (deflateInit2(&stream, Z_BEST_COMPRESSION, Z_DEFLATED, -MAX_WBITS, MAX_MEM_LEVEL, Z_DEFAULT_STRATEGY) != Z_OK) {
        throw std::bad_alloc();
    }
    deflateSetDictionary(&stream, begin - dictionarySize, dictionarySize);
    block.uncompressedSize = end - begin;
    block.checksum = crc32(0, begin, block.uncompressedSize);

    constexpr std::size_t kFlushMarkSize = 16;    // deflateBound doesn't include it
    block.packed.resize(deflateBound(&stream, block.uncompressedSize) + kFlushMarkSize);
    stream.next_in = begin;
    stream.avail_in = block.uncompressedSize;
    stream.next_out = block.packed.data();
    stream.avail_out = block.packed.size();
    deflate(&stream, isLast ? Z_FINISH : Z_SYNC_FLUSH);
    block.packed.resize(stream.total_out);
    deflateEnd(&stream);
}

}    // namespace

DeflateResult deflateOnAllCores(const std::function<std::size_t(void*, std::size_t)>& read,
                                const std::function<void(const void*, std::size_t)>& write) {
    const int threads = sdai::usableThreads();
    std::vector<Block> blocks(4 * threads);
    const std::size_t capacity = blocks.size() * kBlockSize;
    // The buffer isn't initialised, because a small model uses little of it.
    const auto buffer = std::make_unique_for_overwrite<unsigned char[]>(kWindowSize + capacity);
    unsigned char* const dataStart = buffer.get() + kWindowSize;

    DeflateResult result;
    bool isLast = false;
    while (!isLast) {
        const std::size_t size = read(dataStart, capacity);
        isLast = size < capacity;
        const std::size_t dictionarySize = std::min<std::uint64_t>(kWindowSize, result.uncompressedSize);
        // The end of the stream needs a block, even an empty one.
        const std::size_t blockCount = std::max<std::size_t>(1, (size + kBlockSize - 1) / kBlockSize);
        sdai::runParallel(threads, blockCount, [&](int, std::size_t i) {
            unsigned char* const begin = dataStart + i * kBlockSize;
            unsigned char* const end = dataStart + std::min(size, (i + 1) * kBlockSize);
            packBlock(begin, end, i ? kWindowSize : dictionarySize, isLast && i + 1 == blockCount, blocks[i]);
        });
        for (std::size_t i = 0; i < blockCount; ++i) {
            write(blocks[i].packed.data(), blocks[i].packed.size());
            result.checksum = crc32_combine(result.checksum, blocks[i].checksum, blocks[i].uncompressedSize);
            result.uncompressedSize += blocks[i].uncompressedSize;
        }
        if (!isLast) std::copy_n(dataStart + capacity - kWindowSize, kWindowSize, buffer.get());
    }
    return result;
}
