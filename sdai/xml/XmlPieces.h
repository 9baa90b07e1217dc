// Reads the instances of a large ifcXML document with several threads.
//
// The document is cut where a line looks like the start of another instance, and each piece is parsed as a document of
// its own. If all of them are well formed, every cut lies between two instances, and together the pieces contain the
// same as the document. A cut in a wrong place, for example in a comment, makes a piece invalid, and then the document
// has to be read in one go.
#pragma once

#include <cstdint>
#include <vector>

#include "sdai/files/ReadData.h"

namespace sdai {

// Returns the offsets at which to cut the document. The first cut is before the first instance. With fewer than two
// cuts, read the document in one go.
std::vector<std::uint64_t> findXmlCuts(const SourceFile& file, const ReadOptions& options);

// Appends the instances between the cuts. Returns false if the document has to be read in one go. This is also the case
// if an id is missing or isn't like "i123", because the readers of several pieces would give the same numbers to such
// instances.
bool readXmlPieces(const SourceFile& file, const std::vector<std::uint64_t>& cuts, const Schema& schema, int threads,
                   ReadData& data);

}    // namespace sdai
