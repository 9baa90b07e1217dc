// Zipped IFC files, which are ordinary zip archives that contain a model.
//
//   AString model;
//   if (unzipAllToFolder("house.ifcZIP", folder.getPath(), model)) return ItfGenericError::ReadFailed;
//
// If a function fails, the reason is logged as a developer warning.
#pragma once

#include <cstdint>

#include "host/base/AString.h"
#include "host/base/Err.h"

// Writes an archive with one entry: the file's content, under the given name. An existing archive is only replaced if
// everything succeeds.
Err addFileToZip(const AString& archive, const AString& file, const AString& entryName);

// An archive isn't unpacked any further once its files are this many times as large as the archive. Archives come from
// unknown sources, and a small one can expand until the disk or the memory is full. Models in ifcXML expand the most:
// by up to 29 times in our tests, and by 37 if they contain nothing but equal placements.
inline constexpr std::uint64_t kMaxExpansion = 100;

// Returns whether the file has the extension of a model. Some archives also contain a picture or a letter.
bool isModelFile(const AString& path);

// Writes all entries except those in "__MACOSX" to a folder, which must exist. `fileToRead` is the path of the last
// model or, if there is none, of the last file. Fails if there are no files, and at the first entry that is damaged,
// expands too much or has an invalid name, such as one that leads out of the folder. Files that were written before
// remain.
Err unzipAllToFolder(const AString& archive, const AString& folder, AString& fileToRead);
