// Types that the readers of STEP and ifcXML files share, mainly for the instances of a file before they are added to a
// model.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "sdai/files/FileFaults.h"
#include "sdai/store/Arena.h"
#include "sdai/store/Model.h"

namespace sdai {

struct ReadOptions {
    int threads = 1;
    std::size_t pieceBytes = std::size_t{1} << 20;         // large files are divided into pieces for the threads
    std::size_t maxRecordBytes = std::size_t{64} << 20;    // limits the memory for a broken file
};

// Flags instances whose references haven't been resolved yet.
inline constexpr std::uint16_t kHasUnresolvedReferences = 0x8000;

// Instances that are consecutive in the file and in memory.
struct ReadBatch {
    Instance* instances;
    std::uint32_t* offsets;    // where each instance starts, relative to `offset`
    std::uint32_t count;
    std::uint64_t offset;         // position in the file
    std::uint32_t firstId = 0;    // set by fillModel

    std::uint64_t offsetOf(std::uint32_t index) const { return offset + offsets[index]; }
};

// Everything that was read. References still contain numbers of the file, not ids.
struct ReadData {
    std::vector<ReadBatch> batches;
    std::vector<Arena> arenas;          // the instances and their values
    std::vector<Arena> offsetArenas;    // the positions of the instances in the file
    Findings findings;
};

void append(ReadData& data, ReadData&& more);

// Calls visit(number) for the number of each instance, and for each number that a reference names, even if no instance
// has it.
template <class Visit>
void forEachUsedNumber(const ReadData& data, const Schema& schema, Visit&& visit) {
    for (const ReadBatch& batch : data.batches) {
        for (const Instance& instance : std::span(batch.instances, batch.count)) {
            visit(instance.stepId);
            const std::size_t attributeCount = schema.entities()[instance.entity].attributes.size();
            for (const Value value : std::span(instance.values, attributeCount)) forEachReference(value, visit);
        }
    }
}

struct ReadResult {
    std::unique_ptr<Model> data;
    std::unique_ptr<Model> header;    // named "ifc_HeaderModel"
};

}    // namespace sdai
