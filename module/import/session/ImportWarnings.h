// What the user will be told of an import. A hundred walls with one problem give one warning:
//
//   warnings.addNumber(IDS_IFC_CUT_AWAY, wall.stepId());    // "Cut away completely, …: #12 #40 #7"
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
    // For all entities with that problem, with the number of each of them.
    template <class... Arguments>
    void addNumber(ImportText text, int stepId, const Arguments&... arguments) {
        addOrAppendUserWarning(format(text, arguments...), AString::format(" #%d", stepId));
    }
    // One for all equal problems that aren't worth telling apart. The text has a %d for how many there are.
    void count(ImportText text);

    // For those below that take a text. Once users read it, it counts as a loss when it tells of one.
    template <class... Arguments>
    AString format(ImportText id, const Arguments&... arguments) {
        AString text = loadAndFormatResourceString(id, arguments...);
        if (isLoss(id)) losses_.insert(text);
        return text;
    }

    void add(const AString& text) { texts_.insert(text); }
    void addLoss(const AString& text);
    // The suffix goes to the end of the text that begins with the prefix.
    void addOrAppendUserWarning(const AString& prefix, const AString& suffix);
    // The same for a text whose first characters are the prefix.
    void addOrMergeUserWarning(const AString& text, int prefixLength);
    // Leaves it at the first text with that beginning, unless forced.
    void addDeferredIFCWarning(const AString& text, int prefixLength, bool force);

    // Gives one warning for each kind of entity that the import leaves out, with the number of each of them. Nothing,
    // for a missing one.
    void warnNotImported(const IFCAnyHandle& entity);
    void warnNotShown(const IFCAnyHandle& style);    // likewise, by its name
    const std::set<IFCAnyHandle>& getLeftOut() const { return leftOut_; }

    // What is missing: the texts of losses.
    std::vector<AString> getLosses() const;

    // As failures of the document.
    void post(ADocument& document) const;

private:
    Texts texts_;
    std::set<AString> losses_;    // how their texts begin
    std::map<ImportText, int> counts_;
    std::set<IFCAnyHandle> leftOut_;
};
