// Warnings that are worth telling only if something comes of the rest: of a body without any good face, users read that
// it wasn't imported, and not what is wrong with each of its faces.
//
//   PotentialWarnings warnings;
//   warnings.addOrAppendPotentialWarning(loadAndFormatResourceString(IDS_IFC_POLYLOOP_TOOFEWPOINTS_AFTER_DUPS), " #45");
//   if (numFaces > 0) warnings.tell(session.getWarnings());
#pragma once

#include "module/import/session/ImportWarnings.h"

class PotentialWarnings {
public:
    // One text for all with that prefix, and the suffix of each of them.
    void addOrAppendPotentialWarning(const AString& prefix, const AString& suffix) { suffixes_[prefix] += suffix; }

    void tell(ImportWarnings& warnings) const {
        for (const auto& [prefix, suffix] : suffixes_)
            warnings.addOrMergeUserWarning(prefix + suffix, static_cast<int>(prefix.length()));
    }

private:
    std::map<AString, AString> suffixes_;
};
