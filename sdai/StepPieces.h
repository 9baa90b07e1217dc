// The first pass over the data of a STEP file: from text to instances whose references are still numbers.
//
// The file is cut into pieces of equal size, and each is read on its own from the first place that looks like the
// start of a record up to the first record that starts in the next piece. A text or a comment can look like one. So
// the pieces are compared in the end: where one ended elsewhere than the next began, that next one is read again
// from the right place. The pieces don't depend on the number of threads, and neither does what comes out.
#pragma once

#include <cstdint>
#include <vector>

#include "sdai/Arena.h"
#include "sdai/Model.h"
#include "sdai/Schema.h"
#include "sdai/StepFaults.h"
#include "sdai/StepWindow.h"

namespace sdai {

struct StepReadOptions {
    int threads = 1;
    std::size_t pieceBytes = std::size_t{1} << 20;
    std::size_t longestRecord = std::size_t{64} << 20;    // bounds the memory that a broken file can ask for
};

// Instances that follow one another in the file and in memory.
struct StepBatch {
    Instance* instances;
    std::uint32_t* places;    // where each one starts, from `place` on
    std::uint32_t count;
    std::uint64_t place;
    std::uint32_t firstId = 0;    // given when the references are connected

    std::uint64_t placeOf(std::uint32_t index) const { return place + places[index]; }
};

struct StepData {
    std::vector<StepBatch> batches;
    std::vector<Arena> arenas;     // the instances and their values
    std::vector<Arena> scratch;    // the places
    StepFindings findings;
};

// What `more` holds comes behind the rest.
void append(StepData& data, StepData&& more);

// Reads the records from `begin` on. Throws std::bad_alloc.
StepData readStepData(const StepFile& file, std::uint64_t begin, const Schema& schema, const StepReadOptions& options);

}  // namespace sdai
