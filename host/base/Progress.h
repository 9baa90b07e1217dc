// How far a long task is, for whoever shows it, and whether the user wants it to go on.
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
    // Both answer false from the moment when the user has cancelled.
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

// Hears of the progress of everything that happens while it lives, as do those that were there before it.
class ProgressListener {
public:
    ProgressListener();
    virtual ~ProgressListener();
    ProgressListener(const ProgressListener&) = delete;
    ProgressListener& operator=(const ProgressListener&) = delete;

    // `done` runs from 0 to 1. One false cancels the task.
    virtual bool onProgress(const AString& label, double done) = 0;

private:
    friend class ProgressNotifier;
    ProgressListener* const previous_;
};
