#include "module/import/session/ImportWarnings.h"

#include "host/document/model/ADocument.h"
#include "module/import/session/ImportTexts.h"

namespace {

auto findSameBeginning(auto& warnings, const AString& text, std::size_t prefixLength) {
    if (prefixLength == 0 || text.length() < prefixLength) return warnings.end();
    const IFCWarningAStringCompareLengthSetter onlyBeginnings(static_cast<int>(prefixLength));
    const auto found = warnings.lower_bound(text);
    return found != warnings.end() && found->length() >= prefixLength &&
                   found->left(prefixLength) == text.left(prefixLength)
               ? found
               : warnings.end();
}

}    // namespace

void ImportWarnings::addOrAppendUserWarning(const AString& prefix, const AString& suffix) {
    if (!suffixes_[prefix].insert(suffix).second) return;    // a profile, for example, may be read many times
    const auto found = findSameBeginning(texts_, prefix, prefix.length());
    if (found == texts_.end()) return add(prefix + suffix);
    // The position in the set depends on the text, so the node is extracted for the change.
    auto node = texts_.extract(found);
    node.value().append(suffix);
    texts_.insert(std::move(node));
}

void ImportWarnings::addOrMergeUserWarning(const AString& text, int prefixLength) {
    const std::size_t length = prefixLength > 0 ? prefixLength : 0;
    if (text.length() > length) addOrAppendUserWarning(text.left(length), text.mid(length));
    else add(text);
}

void ImportWarnings::addDeferredIFCWarning(const AString& text, int prefixLength, bool force) {
    const std::size_t length = prefixLength > 0 ? prefixLength : 0;
    if (force || findSameBeginning(texts_, text, length) == texts_.end()) texts_.insert(text);
}

void ImportWarnings::count(ImportText id) {
    const AString text = loadAndFormatResourceString(id);
    int& count = counts_[id];
    texts_.erase(AString::format(text, count));
    texts_.insert(AString::format(text, ++count));
}

void ImportWarnings::addLoss(const AString& text) {
    lossPrefixes_.insert(text);
    add(text);
}

std::vector<AString> ImportWarnings::getLosses() const {
    std::vector<AString> losses;
    for (const AString& beginning : lossPrefixes_)
        if (const auto text = findSameBeginning(texts_, beginning, beginning.length()); text != texts_.end())
            losses.push_back(*text);
    return losses;
}

void ImportWarnings::warnNotImported(const IFCAnyHandle& entity) {
    if (!entity.hasValue() || !leftOut_.insert(entity).second) return;    // a shape may be used many times
    addNumber(IDS_IFC_KIND_NOT_IMPORTED, entity.stepId(), entity.getTypeName());
}

void ImportWarnings::warnNotShown(const IFCAnyHandle& style) {
    if (!style.hasValue() || !leftOut_.insert(style).second) return;
    const AString name = style.getString("Name");
    addOrAppendUserWarning(loadAndFormatResourceString(IDS_IFC_STYLE_NOT_SHOWN),
                           name.empty() ? AString::format(" #%d", style.stepId()) : AString::format(" \"%s\"", name));
}

void ImportWarnings::post(ADocument& document) const {
    constexpr std::size_t kMaxLength = 999;    // without the " …" that marks a shortened text
    for (const AString& text : texts_) {
        FailureMessage failure(FailureKind::IFCGenericImportWarning);
        AString shown = text;
        if (text.length() > kMaxLength)
            shown = AString::format("%s %s", text.left(kMaxLength), loadAndFormatResourceString(IDS_IFC_ETC));
        failure.setMessageString(shown);
        document.postFailure(std::move(failure));
    }
}
