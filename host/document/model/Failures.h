// Problems that a document tells its user about.
#pragma once

#include "host/base/AString.h"

enum class FailureKind {
    IFCGenericImportWarning,
    IFCExportWarning,    // why there is no file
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
