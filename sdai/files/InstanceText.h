// Writes the instances of a model as text, in the order in which they were created. Several threads do the formatting.
#pragma once

#include <functional>
#include <span>
#include <string>

#include "sdai/files/AtomicFile.h"
#include "sdai/store/Model.h"

namespace sdai {

// Appends the text of consecutive instances and skips deleted ones. Called by several threads.
using InstanceFormatter = std::function<void(std::span<const Instance> instances, std::string& out)>;

void writeInstances(const Model& model, int threads, const InstanceFormatter& format, AtomicFile& file);

// Returns the current local time for a file's header: "2026-12-22T18:00:00".
std::string timeStamp();

}    // namespace sdai
