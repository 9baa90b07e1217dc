#include "host/document/interop/ItfInfo.h"

#include <algorithm>

#include "host/base/Diagnostics.h"

ItfImportExportInfo::~ItfImportExportInfo() = default;
ItfImportInfo::~ItfImportInfo() = default;
ItfExportInfo::~ItfExportInfo() = default;

const Trf& TrfStack::top() const {
    static const Trf identity;
    return accumulated_.empty() ? identity : accumulated_.back().trf;
}

void TrfStack::pop(int pushed) {
    const auto entry = std::ranges::find(accumulated_, pushed, &Entry::number);
    if (entry == accumulated_.end()) return;    // already removed, for example by `clear`
    if (std::next(entry) != accumulated_.end()) dbgWarn("A transform was removed before the one inside it.");
    accumulated_.erase(entry);
}

XYZ ItfImportInfo::transformVectorIfNecessary(const XYZ& vector) const {
    XYZ turned = transforms_.top().vector(vector);
    return vecUnit(turned) == 0 ? turned * vecLength(vector) : turned;
}
