// Reports the progress of long tasks to listeners, which can cancel them.
//
//   ProgressNotifierScope scope("Importing");
//   ProgressNotifier& progress = scope.getProgressNotifier();
//   progress.setRange(0, 1000);
//   if (!progress.step()) return cancelled();
#pragma once

#include "host/base/AString.h"

class ProgressNotifier {
public:
    explicit ProgressNotifier(const AString& label) : label_(label) {}

    void setRange(int low, int high) { low_ = position_ = low, high_ = high; }
    int getPosition() const { return position_; }
    // Both report the new position to the listeners, and return false if one of them cancels the task.
    bool setPosition(int position);
    bool step() { return setPosition(position_ + 1); }

private:
    AString label_;
    int low_ = 0, high_ = 0, position_ = 0;
};

class ProgressNotifierScope {
public:
    explicit ProgressNotifierScope(const AString& label) : notifier_(label) {}
    ProgressNotifier& getProgressNotifier() { return notifier_; }

private:
    ProgressNotifier notifier_;
};

// Receives the progress of all tasks while it exists, as do older listeners.
class ProgressListener {
public:
    ProgressListener();
    virtual ~ProgressListener();
    ProgressListener(const ProgressListener&) = delete;
    ProgressListener& operator=(const ProgressListener&) = delete;

    // Receives the progress of a task, from 0 to 1. Returning false cancels the task.
    virtual bool onProgress(const AString& label, double fractionDone) = 0;

private:
    friend class ProgressNotifier;
    ProgressListener* const previous_;
};
