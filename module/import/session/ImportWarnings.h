// What the user will be told of an import. A hundred walls with one problem give one warning:
//
//   warnings.addNumber(loadAndFormatResourceString(IDS_IFC_CUT_AWAY), wall.stepId());    // "Cut away completely, …: #12 #40 #7"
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

    void add(const AString& text) { texts_.insert(text); }
    // The suffix goes to the end of the text that begins with the prefix.
    void addOrAppendUserWarning(const AString& prefix, const AString& suffix);
    // With the suffix of nearly all of them, " #45".
    void addNumber(const AString& prefix, int stepId) { addOrAppendUserWarning(prefix, AString::format(" #%d", stepId)); }
    // The same for a text whose first characters are the prefix.
    void addOrMergeUserWarning(const AString& text, int prefixLength);
    // Leaves it at the first text with that beginning, unless forced.
    void addDeferredIFCWarning(const AString& text, int prefixLength, bool force);
    // One warning for all equal problems that aren't worth telling apart. The text has a %d for how many there are.
    void count(const AString& text);

    // Gives one warning for each kind of entity that the import leaves out, with the number of each of them. Nothing, for a
    // missing one.
    void warnNotImported(const IFCAnyHandle& entity);
    void warnNotShown(const IFCAnyHandle& style);    // likewise, by its name
    const std::set<IFCAnyHandle>& getLeftOut() const { return leftOut_; }

    // What was read, but can't be made in the document.
    void warnNotCreated(int stepId);
    bool lackElements() const { return lackElements_; }

    // As failures of the document.
    void post(ADocument& document) const;

private:
    Texts texts_;
    std::map<AString, int> counts_;
    std::set<IFCAnyHandle> leftOut_;
    bool lackElements_ = false;
};
