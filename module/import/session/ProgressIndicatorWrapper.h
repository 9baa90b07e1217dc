// Shows the progress of an import, and reports when the user cancels it.
//
//   ProgressIndicatorWrapper progress(AString::loadString(IDS_PROGRESS_IMPORT));
//   if (Err err = progress.setRange(0, 1000)) return err;    // kImportCancelled
#pragma once

#include "host/base/Err.h"
#include "host/base/Progress.h"

class ProgressIndicatorWrapper {
public:
    explicit ProgressIndicatorWrapper(const AString& label) : scope_(label) {}

    // These functions return 0, or kImportCancelled if the user has cancelled the import.
    Err setRange(int low, int high);
    Err setPosition(int position);
    // Advances the indicator if `callCount` is a multiple of `interval`. The caller counts the calls.
    Err step(int callCount, int interval);

private:
    ProgressNotifierScope scope_;
};

// Returns the interval with which `count` calls of ProgressIndicatorWrapper::step advance the indicator at most `steps`
// times.
inline int progressInterval(int count, int steps) { return (count - 1) / steps + 1; }
