#include "module/import/session/ProgressIndicatorWrapper.h"

namespace {
Err toResult(bool shouldContinue) { return shouldContinue ? 0 : kImportCancelled; }
}    // namespace

Err ProgressIndicatorWrapper::setRange(int low, int high) {
    scope_.getProgressNotifier().setRange(low, high);
    return setPosition(low);
}

Err ProgressIndicatorWrapper::setPosition(int position) {
    return toResult(scope_.getProgressNotifier().setPosition(position));
}

Err ProgressIndicatorWrapper::step(int callCount, int interval) {
    return interval > 1 && callCount % interval != 0 ? 0 : toResult(scope_.getProgressNotifier().step());
}
