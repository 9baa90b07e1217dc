// Where a document and its elements come from. Ids for other programs are derived from it, so it must stay the same
// for as long as the document lives.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "host/base/ElementId.h"

// Sixteen bytes in the order in which they are written.
using Guid = std::array<unsigned char, 16>;
Guid newGuid();

struct ElemRec {
    int episode = 0;             // in which it was made
    std::uint32_t number = 0;    // its own within the document
};

class DocumentHistory {
public:
    DocumentHistory();
    DocumentHistory(const Guid& firstEpisode, const Guid& detach) : episodes_{firstEpisode}, detach_(detach) {}

    // No episode has it: ids that are derived from it are never those of elements.
    const Guid& detachGUID() const { return detach_; }
    // One for each session in which the document was worked on. Null for an unknown one.
    const Guid* getEpisode(int episode) const;
    ElemRec getElemRec(ElementId id) const { return {0, static_cast<std::uint32_t>(id.asInt())}; }

private:
    std::vector<Guid> episodes_;
    Guid detach_;
};
