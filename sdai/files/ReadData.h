// What the readers of STEP and of ifcXML have in common: a file's instances on their way into a model.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "sdai/files/FileFaults.h"
#include "sdai/store/Arena.h"
#include "sdai/store/Model.h"

namespace sdai {

struct ReadOptions {
    int threads = 1;
    std::size_t pieceBytes = std::size_t{1} << 20;
    std::size_t longestRecord = std::size_t{64} << 20;    // bounds the memory that a broken file can ask for
};

// A flag of instances that refer to others, until the references are connected.
inline constexpr std::uint16_t kHasReferences = 0x8000;

// Instances that follow one another in the file and in memory.
struct ReadBatch {
    Instance* instances;
    std::uint32_t* places;    // where each one starts, from `place` on
    std::uint32_t count;
    std::uint64_t place;
    std::uint32_t firstId = 0;    // given when the references are connected

    std::uint64_t placeOf(std::uint32_t index) const { return place + places[index]; }
};

// Everything that was read, while references are still numbers.
struct ReadData {
    std::vector<ReadBatch> batches;
    std::vector<Arena> arenas;     // the instances and their values
    std::vector<Arena> scratch;    // the places
    Findings findings;
};

// What `more` holds comes behind the rest.
void append(ReadData& data, ReadData&& more);

struct ReadResult {
    std::unique_ptr<Model> data;
    std::unique_ptr<Model> header;    // "ifc_HeaderModel"
};

}    // namespace sdai
