#include "module/import/session/ReadingGuard.h"

#include <algorithm>

#include "module/import/session/ImportSession.h"
#include "module/import/session/ImportTexts.h"

static bool isPartOfShape(Reading what) {
    return what == Reading::Item || what == Reading::Curve || what == Reading::Profile;
}

bool ReadingGuard::enter(Reading what, const IFCAnyHandle& entity) {
    const std::pair entry(what, entity);
    const bool isShape = isPartOfShape(what);
    if (isShape && openShapes_ == 0) shapesRead_ = 0;
    if (open_.size() >= kMaxDepth || (isShape && shapesRead_ >= kMaxShapes) ||
        std::find(open_.begin(), open_.end(), entry) != open_.end()) return false;
    open_.push_back(entry);
    if (isShape) ++openShapes_, ++shapesRead_;
    return true;
}

void ReadingGuard::leave() {
    if (isPartOfShape(open_.back().first)) --openShapes_;
    open_.pop_back();
}

ReadingScope::ReadingScope(ImportSession& session, Reading what, const IFCAnyHandle& entity)
    : guard_(session.getReadingGuard()), entered_(guard_.enter(what, entity)) {
    if (entered_) return;
    if (guard_.isNewlyRefused(entity))
        session.getWarnings().addNumber(getImportText(IDS_IFC_ENDLESS), entity.stepId());
}
