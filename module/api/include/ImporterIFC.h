// The import session.
//
// So far it only collects what the user should know of a file. The walk through its model is not built yet.
#pragma once

#include "IFCWarningAString.h"
#include "QuorbinApi.h"
#include "host/base/Set.h"

class QUORBIN_API ImporterIFC {
public:
    // Shown at the end of the import, each text once.
    const crs::Set<IFCWarningAString>& getUserWarnings() const { return userWarnings_; }
    void addUserWarning(const AString& text) { userWarnings_.insert(text); }

private:
    crs::Set<IFCWarningAString> userWarnings_;
};
