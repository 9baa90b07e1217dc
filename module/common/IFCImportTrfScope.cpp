#include "module/common/IFCImportTrfScope.h"

#include "host/base/Diagnostics.h"
#include "host/document/interop/ItfInfo.h"

IFCImportTrfScope::~IFCImportTrfScope() {
    for (; numPushed_ > 0; --numPushed_) info_->popTrf();
}

// Compares the determinant with the lengths of the axes, because small scales are valid: from millimetres to metres,
// the determinant is 1e-9.
static bool isSingular(const Trf& trf) {
    const double largestDeterminant = vecLength(trf.x) * vecLength(trf.y) * vecLength(trf.z);
    return !(std::abs(trf.determinant()) > kTolerance * largestDeterminant);
}

void IFCImportTrfScope::pushTrf(const Trf& trf) {
    if (isSingular(trf)) return dbgWarn("invalid trf with det=0");
    if (trf.isIdentity()) return;
    if (!info_) {
        combined_ = Trf::concatTrf(combined_, trf);
        return;
    }
    info_->pushTrf(trf);
    ++numPushed_;
}

Trf IFCImportTrfScope::getTrf() const {
    if (!info_) return combined_;
    return {info_->transformVectorIfNecessary({1, 0, 0}), info_->transformVectorIfNecessary({0, 1, 0}),
            info_->transformVectorIfNecessary({0, 0, 1}), info_->transformPointIfNecessary({})};
}
