// The import's way to say how far it is, and to hear that the user has had enough.
//
//   ProgressIndicatorWrapper progress(AString::loadString(IDS_PROGRESS_IMPORT));
//   if (Err err = progress.setRange(0, 1000)) return err;    // kImportCancelled
#pragma once

#include "host/base/Err.h"
#include "host/base/Progress.h"

class ProgressIndicatorWrapper {
public:
    explicit ProgressIndicatorWrapper(const AString& label) : scope_(label) {}

    // Each answers 0, or kImportCancelled.
    Err setRange(int low, int high);
    Err setPosition(int position);
    // Moves on once every `every` calls; `counter` is that of the caller.
    Err step(int counter, int every);

private:
    ProgressNotifierScope scope_;
};

// The step for `count` things that shall move the indicator `steps` times at most.
inline int progressInterval(int count, int steps) { return (count - 1) / steps + 1; }
