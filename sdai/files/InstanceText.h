// Writes the instances of a model as text, put together by several threads and in the order of the ids.
#pragma once

#include <functional>
#include <span>
#include <string>

#include "sdai/files/AtomicFile.h"
#include "sdai/store/Model.h"

namespace sdai {

// Appends the text of some successive instances. Called by several threads; some of the instances may be deleted.
using FormatInstances = std::function<void(std::span<const Instance> instances, std::string& out)>;

void writeInstances(const Model& model, int threads, const FormatInstances& format, AtomicFile& file);

// The time of a file's header, "2026-12-22T18:00:00".
std::string timeStamp();

}    // namespace sdai
