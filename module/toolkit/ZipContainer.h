// Zipped IFC files: ordinary zip archives with a model in them.
//
//   AString model;
//   if (unzipAllToFolder("house.ifcZIP", folder.getPath(), model)) return ItfGenericError::ReadFailed;
//
// Why something failed becomes a developer warning.
#pragma once

#include <cstdint>

#include "host/base/AString.h"
#include "host/base/Err.h"

// Writes an archive with one entry, the file's content under the given name. An archive that is there already is
// replaced when everything went well, and otherwise stays as it was.
Err addFileToZip(const AString& archive, const AString& file, const AString& entryName);

// An archive comes from anywhere, and a few bytes of it can promise to fill a disk.
struct UnzipLimits {
    std::uint64_t entries = 10'000;
    std::uint64_t bytes = std::uint64_t{16} << 30;

    // Models shrink to a tenth, the most repetitive ones to a fiftieth. Small archives may do what they like.
    std::uint64_t growth = 250;
    std::uint64_t bytesOfAnyGrowth = 64 << 20;
};

// By its extension: some archives hold a picture or a letter beside the model.
bool isModelFile(const AString& path);

// Writes all entries into a folder, which must exist. `lastFile` becomes the path of the last model
// written, or of the last file when none is a model. Fails at the first entry that is damaged or whose
// name leads out of the folder; the files before it stay.
Err unzipAllToFolder(const AString& archive, const AString& folder, AString& lastFile, const UnzipLimits& limits = {});
