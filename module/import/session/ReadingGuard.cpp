#include "module/import/session/ReadingGuard.h"

#include <algorithm>

#include "ImporterIFC.h"
#include "host/base/Resources.h"

bool ReadingGuard::enter(Reading what, const IFCAnyHandle& entity) {
    const std::pair entry(what, entity);
    const bool isItem = what == Reading::Item;
    if (isItem && openItems_ == 0) itemsRead_ = 0;
    if (open_.size() >= kMaxDepth || (isItem && itemsRead_ >= kMaxItems) ||
        std::find(open_.begin(), open_.end(), entry) != open_.end()) return false;
    open_.push_back(entry);
    if (isItem) ++openItems_, ++itemsRead_;
    return true;
}

void ReadingGuard::leave() {
    if (open_.back().first == Reading::Item) --openItems_;
    open_.pop_back();
}

ReadingScope::ReadingScope(ImporterIFC& importer, Reading what, const IFCAnyHandle& entity)
    : guard_(importer.getReadingGuard()), entered_(guard_.enter(what, entity)) {
    if (entered_) return;
    if (guard_.isNewlyRefused(entity))
        importer.addOrAppendUserWarning(AString::loadString(IDS_IFC_ENDLESS), AString::format(" #%d", entity.stepId()));
}
