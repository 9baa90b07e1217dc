#include "host/document/interop/ItfInfo.h"

#include <algorithm>

#include "host/base/Diagnostics.h"

ItfImportExportInfo::~ItfImportExportInfo() = default;
ItfImportInfo::~ItfImportInfo() = default;
ItfExportInfo::~ItfExportInfo() = default;

const Trf& TrfStack::top() const {
    static const Trf identity;
    return entries_.empty() ? identity : entries_.back().trf;
}

void TrfStack::pop(int number) {
    const auto entry = std::ranges::find(entries_, number, &Entry::number);
    if (entry == entries_.end()) return;    // already removed, for example by `clear`
    if (std::next(entry) != entries_.end()) dbgWarn("A transform was removed before the one inside it.");
    entries_.erase(entry);
}

XYZ ItfImportInfo::transformVectorIfNecessary(const XYZ& vector) const {
    XYZ turned = transforms_.top().vector(vector);
    return vecUnit(turned) == 0 ? turned * vecLength(vector) : turned;
}
