// Problems that a document tells its user about.
#pragma once

#include <vector>

#include "host/base/AString.h"
#include "host/base/ElementId.h"

enum class FailureKind {
    IFCGenericImportWarning,
    IFCGenericZolviImportWarning,
    IFCExportWarning,             // what an export left out, or why there is no file
    CannotJoinElementsWarn,
    CannotMakeGeometry,
};

namespace ImportFailures {
inline constexpr FailureKind IFCGenericImportWarning = FailureKind::IFCGenericImportWarning;
inline constexpr FailureKind IFCGenericZolviImportWarning = FailureKind::IFCGenericZolviImportWarning;
}
namespace JoinElementsFailures {
inline constexpr FailureKind CannotJoinElementsWarn = FailureKind::CannotJoinElementsWarn;
}

class FailureMessage {
public:
    explicit FailureMessage(FailureKind kind) : kind_(kind) {}

    FailureKind getKind() const { return kind_; }
    const AString& getMessageString() const { return text_; }
    void setMessageString(const AString& text) { text_ = text; }

private:
    FailureKind kind_;
    AString text_;
    std::vector<ElementId> elements_;
};
