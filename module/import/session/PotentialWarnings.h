// Warnings that matter only if the rest of a shape is imported. If a body has no valid face, users read that it wasn't
// imported, not what is wrong with each face.
//
//   PotentialWarnings warnings;
//   warnings.addOrAppendPotentialWarning(loadAndFormatResourceString(IDS_IFC_POLYLOOP_TOOFEWPOINTS_AFTER_DUPS), " #45");
//   if (numFaces > 0) warnings.addTo(session.getWarnings());
#pragma once

#include "module/import/session/ImportWarnings.h"

class PotentialWarnings {
public:
    // Warnings with the same prefix become one text with all suffixes.
    void addOrAppendPotentialWarning(const AString& prefix, const AString& suffix) { suffixes_[prefix] += suffix; }

    void addTo(ImportWarnings& warnings) const {
        for (const auto& [prefix, suffix] : suffixes_)
            warnings.addOrMergeUserWarning(prefix + suffix, static_cast<int>(prefix.length()));
    }

private:
    std::map<AString, AString> suffixes_;
};
