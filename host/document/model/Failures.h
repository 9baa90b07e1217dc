// Problems that a document reports to its user.
#pragma once

#include "host/base/AString.h"

enum class FailureKind {
    IFCGenericImportWarning,
    IFCExportWarning,    // why no file was written
};

class FailureMessage {
public:
    explicit FailureMessage(FailureKind kind) : kind_(kind) {}

    FailureKind getKind() const { return kind_; }
    const AString& getMessageString() const { return text_; }
    void setMessageString(const AString& text) { text_ = text; }

private:
    FailureKind kind_;
    AString text_;
};
