// What the user will be told at the end. Equal problems come by the hundred, so their texts are gathered in one.
#include "ImporterIFC.h"
#include "host/base/Resources.h"
#include "host/document/model/ADocument.h"
#include "module/import/session/ImportDiagnostics.h"

namespace {

using Warnings = ImporterIFC::Warnings;

Warnings::iterator findSameBeginning(Warnings& warnings, const AString& text, std::size_t length) {
    if (length == 0 || text.length() < length) return warnings.end();
    const IFCWarningAStringCompareLengthSetter onlyBeginnings(static_cast<int>(length));
    const auto found = warnings.lower_bound(text);
    return found != warnings.end() && found->length() >= length && found->left(length) == text.left(length) ? found
                                                                                                           : warnings.end();
}

// The place in the set depends on the text, so it is taken out for the change.
void append(Warnings& warnings, Warnings::iterator warning, const AString& suffix) {
    auto node = warnings.extract(warning);
    node.value().append(suffix);
    warnings.insert(std::move(node));
}

}  // namespace

void ImporterIFC::addOrAppendWarningCommon(Warnings& warnings, const AString& prefix, const AString& suffix) {
    warningFlag_ = true;
    if (const auto found = findSameBeginning(warnings, prefix, prefix.length()); found != warnings.end())
        append(warnings, found, suffix);
    else
        warnings.insert(prefix + suffix);
}

void ImporterIFC::addOrAppendUserWarning(const AString& prefix, const AString& suffix) {
    addOrAppendWarningCommon(userWarnings_, prefix, suffix);
}

void ImporterIFC::addOrAppendZolviWarning(const AString& prefix, const AString& suffix) {
    addOrAppendWarningCommon(hostWarnings_, prefix, suffix);
}

void ImporterIFC::addOrMergeUserWarning(const AString& text, int prefixLength) {
    const std::size_t length = prefixLength > 0 ? prefixLength : 0;
    if (text.length() > length) {
        const auto found = findSameBeginning(userWarnings_, text, length);
        if (found != userWarnings_.end()) return append(userWarnings_, found, text.mid(length));
    }
    userWarnings_.insert(text);
}

void ImporterIFC::addDeferredIFCWarning(const AString& text, int prefixLength, bool force) {
    const std::size_t length = prefixLength > 0 ? prefixLength : 0;
    if (force || findSameBeginning(userWarnings_, text, length) == userWarnings_.end()) userWarnings_.insert(text);
}

void ImporterIFC::countUserWarning(const AString& text) {
    int& count = counts_[text];
    userWarnings_.erase(AString::format(text, count));
    userWarnings_.insert(AString::format(text, ++count));
}

void ImporterIFC::warnNotImported(const IFCAnyHandle& entity) {
    if (!entity.hasValue() || !leftOut_.insert(entity).second) return;    // a shape may be shown many times
    addNumberToUserWarning(loadAndFormatResourceString(IDS_IFC_KIND_NOT_IMPORTED, entity.getTypeName()), entity.stepId());
}

void ImporterIFC::warnNotShown(const IFCAnyHandle& style) {
    if (!style.hasValue() || !leftOut_.insert(style).second) return;
    const AString name = style.getString("Name");
    addOrAppendUserWarning(AString::loadString(IDS_IFC_STYLE_NOT_SHOWN),
                           name.empty() ? AString::format(" #%d", style.stepId()) : AString::format(" \"%s\"", name));
}

void ImporterIFC::postWarnings() {
    constexpr std::size_t kMaxLength = 999;    // a longer text wouldn't fit the host's dialog
    const auto post = [&](const Warnings& warnings, FailureKind kind) {
        for (const AString& text : warnings) {
            FailureMessage failure(kind);
            failure.setMessageString(text.length() <= kMaxLength
                                         ? text : AString::format("%s %s", text.left(kMaxLength), AString::loadString(IDS_IFC_ETC)));
            getDocument()->postFailure(std::move(failure));
        }
    };
    post(userWarnings_, ImportFailures::IFCGenericImportWarning);
    post(hostWarnings_, ImportFailures::IFCGenericZolviImportWarning);
}
