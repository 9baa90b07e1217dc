// Reads the instances of a large ifcXML document on all cores.
//
// The document is cut where a line looks like the start of another instance, and each piece is parsed as a document of
// its own. One that is well formed begins and ends between two instances, and then so does its neighbour: all pieces
// together say exactly what the document says. A cut in the wrong place, in a comment for one, spoils its piece, and
// the document has to be read in one go.
#pragma once

#include <cstdint>
#include <vector>

#include "sdai/files/ReadData.h"

namespace sdai {

// From the first instance on. Less than two cuts: nothing is gained by them.
std::vector<std::uint64_t> cutXml(const SourceFile& file, const ReadOptions& options);

// Appends what stands between the cuts. False when the document has to be read in one go; also when it has ids that are
// no numbers, which only one reader can keep apart.
bool readXmlPieces(const SourceFile& file, const std::vector<std::uint64_t>& cuts, const Schema& schema, int threads,
                   ReadData& data);

}    // namespace sdai
