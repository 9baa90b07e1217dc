#include "host/geometry/solids/CutBudget.h"

static constinit thread_local CutBudget* current = nullptr;

CutBudget::CutBudget() : outer_(current) {
    if (!outer_) current = this;
}
CutBudget::~CutBudget() { current = outer_; }

bool CutBudget::spend(std::chrono::nanoseconds time) { return !current || (current->remaining_ -= time).count() > 0; }
