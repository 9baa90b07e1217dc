#include "module/import/session/ProgressIndicatorWrapper.h"

namespace {
Err toResult(bool goesOn) { return goesOn ? 0 : kImportCancelled; }
}    // namespace

Err ProgressIndicatorWrapper::setRange(int low, int high) {
    scope_.getProgressNotifier().setRange(low, high);
    return setPosition(low);
}

Err ProgressIndicatorWrapper::setPosition(int position) {
    return toResult(scope_.getProgressNotifier().setPosition(position));
}

Err ProgressIndicatorWrapper::step(int counter, int every) {
    return every > 1 && counter % every != 0 ? 0 : toResult(scope_.getProgressNotifier().step());
}
