// Zipped IFC files, which are ordinary zip archives that contain a model.
//
//   AString model;
//   if (unzipAllToFolder("house.ifcZIP", folder.getPath(), model)) return ItfGenericError::ReadFailed;
//
// The reasons of failures are logged as developer warnings.
#pragma once

#include <cstdint>

#include "host/base/AString.h"
#include "host/base/Err.h"

// Writes an archive with one entry: the file's content, under the given name. An existing archive is only replaced if
// everything succeeds.
Err addFileToZip(const AString& archive, const AString& file, const AString& entryName);

// Limits for unpacking. Archives come from unknown sources, and a few bytes can expand until the disk is full.
struct UnzipLimits {
    std::uint64_t entries = 10'000;
    std::uint64_t bytes = std::uint64_t{16} << 30;

    // Models are compressed to a tenth, very repetitive ones to a fiftieth. Small archives may expand by any factor.
    std::uint64_t maxExpansion = 250;
    std::uint64_t alwaysAllowedBytes = 64 << 20;
};

// Returns whether the file has the extension of a model. Some archives also contain a picture or a letter.
bool isModelFile(const AString& path);

// Writes all entries to a folder, which must exist. `lastFile` is the path of the last model or, if there is none, of
// the last file. Fails at the first entry that is damaged or whose name leads out of the folder. Earlier files remain.
Err unzipAllToFolder(const AString& archive, const AString& folder, AString& lastFile, const UnzipLimits& limits = {});
