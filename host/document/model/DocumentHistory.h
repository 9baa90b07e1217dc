// Data that identify a document and its elements. Global ids for other programs are derived from them, so they must
// never change.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "host/base/ElementId.h"

// The sixteen bytes of a GUID, in the order of its text form.
using Guid = std::array<unsigned char, 16>;
Guid newGuid();    // all zeros if the system has no random numbers

struct ElemRec {
    int episode = 0;             // in which the element was created; see DocumentHistory::getEpisode
    std::uint32_t number = 0;    // unique within the document
};

class DocumentHistory {
public:
    DocumentHistory();
    DocumentHistory(const Guid& firstEpisode, const Guid& detachGuid)
        : episodes_{firstEpisode}, detachGuid_(detachGuid) {}

    // Returns a GUID that no episode has, so ids that are derived from it never equal those of elements.
    const Guid& detachGUID() const { return detachGuid_; }
    // Returns the GUID of an episode, or null for an unknown one. An episode is a session in which the document was
    // edited.
    const Guid* getEpisode(int episode) const;
    ElemRec getElemRec(ElementId id) const { return {0, static_cast<std::uint32_t>(id.asInt())}; }

private:
    std::vector<Guid> episodes_;
    Guid detachGuid_;
};
