// The second pass over the data of a file: replaces the numbers in references by ids.
#pragma once

#include <cstdint>

#include "sdai/files/ReadData.h"
#include "sdai/store/Model.h"

namespace sdai {

// Assigns ids to all instances, resolves their references and moves them to the model. References to missing instances
// become unset, or are removed from their aggregate. An instance whose number is 0 or already in use gets a free one.
// `data.findings` reports all these changes. Returns the number of instances.
std::size_t fillModel(Model& model, ReadData& data, int threads);

}    // namespace sdai
