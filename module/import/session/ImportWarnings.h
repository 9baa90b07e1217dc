// The warnings that users read after an import. Openings with the same problem share one warning:
//
//   warnings.addNumber(IDS_IFC_OPENING_MISSES, opening.stepId());    // "Openings that …: #12 #40 #7"
#pragma once

#include "IFCAnyHandle.h"
#include "IFCWarningAString.h"
#include "module/import/session/ImportTexts.h"

class ADocument;

class ImportWarnings {
public:
    using Texts = std::set<IFCWarningAString>;
    const Texts& getTexts() const { return texts_; }
    Texts& getTextsForWrite() { return texts_; }

    template <class... Arguments>
    void add(ImportText text, const Arguments&... arguments) {
        add(format(text, arguments...));
    }
    // Adds the number of the entity to the warning with this text, so that all such entities share one warning.
    template <class... Arguments>
    void addNumber(ImportText text, int stepId, const Arguments&... arguments) {
        addOrAppendUserWarning(format(text, arguments...), AString::format(" #%d", stepId));
    }
    // Counts problems that needn't be listed one by one, for the %d in the text.
    void count(ImportText text);

    // Formats a text for the functions below. If the text is a Loss (see ImportTexts.h), getLosses also returns the
    // warning that begins with it.
    template <class... Arguments>
    AString format(ImportText id, const Arguments&... arguments) {
        AString text = loadAndFormatResourceString(id, arguments...);
        if (isLoss(id)) lossPrefixes_.insert(text);
        return text;
    }

    void add(const AString& text) { texts_.insert(text); }
    void addLoss(const AString& text);
    // Appends the suffix to the warning that begins with the prefix. If there is no such warning, adds one that
    // consists of both. Does nothing if this pair was added before.
    void addOrAppendUserWarning(const AString& prefix, const AString& suffix);
    // Splits the text after `prefixLength` characters into a prefix and a suffix, for addOrAppendUserWarning.
    void addOrMergeUserWarning(const AString& text, int prefixLength);
    // Adds the text unless there is one with the same beginning; `force` adds it anyway.
    void addDeferredIFCWarning(const AString& text, int prefixLength, bool force);

    // Adds the entity to the warning that its class can't be imported. Ignores a handle without a value.
    void warnNotImported(const IFCAnyHandle& entity);
    void warnNotShown(const IFCAnyHandle& style);    // adds the style to the warning about styles that can't be shown
    const std::set<IFCAnyHandle>& getLeftOut() const { return leftOut_; }

    // Returns the warnings about products, shapes and data that are missing after the import.
    std::vector<AString> getLosses() const;

    // Posts the warnings as failures of the document.
    void post(ADocument& document) const;

private:
    Texts texts_;
    std::map<AString, std::set<AString>> suffixes_;    // by prefix
    std::set<AString> lossPrefixes_;
    std::map<ImportText, int> counts_;
    std::set<IFCAnyHandle> leftOut_;
};
