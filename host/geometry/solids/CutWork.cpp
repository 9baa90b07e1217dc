#include "host/geometry/solids/CutWork.h"

static constinit thread_local CutWork* current = nullptr;

CutWork::CutWork() : outer_(current) {
    if (!outer_) current = this;
}
CutWork::~CutWork() { current = outer_; }

bool CutWork::spend(std::chrono::nanoseconds time) { return !current || (current->left_ -= time).count() > 0; }
