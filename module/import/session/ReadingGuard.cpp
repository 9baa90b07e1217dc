#include "module/import/session/ReadingGuard.h"

#include <algorithm>

#include "module/import/session/ImportSession.h"
#include "module/import/session/ImportTexts.h"

// Returns true for kinds of entities that refer to several others of their kind, so that readings can multiply.
static bool canMultiply(Reading purpose) {
    return purpose == Reading::Item || purpose == Reading::Curve || purpose == Reading::Profile ||
           purpose == Reading::Property;
}

static bool hasOwnBudget(Reading purpose) { return purpose == Reading::Product || purpose == Reading::Spatial; }

bool ReadingGuard::isDeep(Reading purpose) const {
    const auto count = [&](Reading kind) { return std::ranges::count(openReadings_, kind, &OpenReading::purpose); };
    return std::max(count(purpose), count(Reading::Item)) > kMaxShallowDepth;
}

// Returns false if the product has used up its limit of repeated readings. Without a limit, a chain of forty entities,
// each of which refers to the next one twice, would cause a million million readings.
bool ReadingGuard::spendReading(Reading purpose, const IFCAnyHandle& entity) {
    constexpr int kFreeReadings = 1000;
    // Repeated properties count ten times, because no user needs thousands of them.
    const int cost = purpose == Reading::Property ? 10 : 1;
    Budget& budget = budgets_.back();
    if (++budget.multiplyingReadings <= kFreeReadings ||
        budget.seen.insert(std::uint64_t{entity.id()} << 8 | static_cast<unsigned>(purpose)).second)
        return true;
    const bool isInDepth = isDeep(purpose);
    int& repeats = isInDepth ? budget.repeats : budget.shallowRepeats;
    if (repeats < (isInDepth ? kMaxRepeats : kMaxShallowRepeats)) {
        repeats += cost;
        return true;
    }
    budget.isSpent = true;
    // Remember the entities that used most of the limit, so that other products with the same shape skip them at once.
    for (const OpenReading& open : openReadings_)
        if (canMultiply(open.purpose) && budget.repeats - open.repeatsBefore > kMaxRepeats / 2)
            overLimit_.insert(open.entity);
    return false;
}

bool ReadingGuard::enter(Reading purpose, const IFCAnyHandle& entity) {
    const bool isOpen = std::ranges::any_of(
        openReadings_, [&](const OpenReading& open) { return open.purpose == purpose && open.entity == entity; });
    if (openReadings_.size() >= kMaxDepth || isOpen ||
        (canMultiply(purpose) && (overLimit_.contains(entity) || !spendReading(purpose, entity)))) {
        ++refusals_;
        return false;
    }
    if (hasOwnBudget(purpose)) budgets_.emplace_back();
    ++budgets_.back().readings;
    openReadings_.push_back({purpose, entity, budgets_.back().repeats});
    return true;
}

void ReadingGuard::leave() {
    if (hasOwnBudget(openReadings_.back().purpose)) budgets_.pop_back();
    openReadings_.pop_back();
    if (openReadings_.empty()) budgets_.back() = {};
}

bool ReadingGuard::countCopyIfAllowed(int readings) {
    Budget& budget = budgets_.back();
    if (budget.copies + readings > (isDeep(Reading::Item) ? kMaxRepeats : kMaxShallowRepeats)) return false;
    budget.copies += readings;
    budget.readings += readings;
    return true;
}

bool ReadingGuard::recordRefusal(const IFCAnyHandle& entity) {
    Budget& budget = budgets_.back();
    if (budget.isSpent && std::exchange(budget.isReported, true)) return false;
    return refused_.insert(entity).second;
}

ReadingScope::ReadingScope(ImportSession& session, Reading purpose, const IFCAnyHandle& entity)
    : guard_(session.getReadingGuard()), entered_(guard_.enter(purpose, entity)) {
    if (entered_) return;
    if (guard_.recordRefusal(entity)) session.getWarnings().addNumber(IDS_IFC_ENDLESS, entity.stepId());
}
