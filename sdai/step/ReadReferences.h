// The second pass over the data of a file: the numbers by which instances refer to one another become ids.
#pragma once

#include <cstdint>

#include "sdai/files/ReadData.h"
#include "sdai/store/Model.h"

namespace sdai {

// Gives every instance its id in the model, connects the references and hands all to the model. What refers to
// nothing becomes unset, or leaves its aggregate. An instance whose number is taken gets a free one. All of that is
// among the findings. Returns how many instances there are.
std::size_t fillModel(Model& model, ReadData& data, int threads);

}    // namespace sdai
