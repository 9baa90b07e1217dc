#include "module/common/IFCImportTrfScope.h"

#include "host/base/Diagnostics.h"
#include "host/document/interop/ItfInfo.h"

IFCImportTrfScope::IFCImportTrfScope(ItfImportInfo* info, double lengthScale, double tolerance, const XYZ& axisScales)
    : info_(info), lengthScale_(lengthScale), tolerance_(tolerance), axisScales_(axisScales) {}

IFCImportTrfScope::IFCImportTrfScope(const IFCImportTrfScope* parent, ItfImportInfo* info, double tolerance)
    : info_(info), tolerance_(tolerance) {
    if (!parent) return;
    info_ = parent->info_;
    own_ = parent->own_;
    lengthScale_ = parent->lengthScale_;
    tolerance_ = parent->tolerance_;
    axisScales_ = parent->axisScales_;
}

IFCImportTrfScope::~IFCImportTrfScope() {
    for (; pushed_ > 0; --pushed_) info_->popTrf();
}

// Small scales are lawful: millimetres that become metres shrink a volume by 1e-9. What counts is how oblique the axes
// are for their lengths.
static bool flattensSpace(const Trf& trf) {
    const double box = vecLength(trf.x) * vecLength(trf.y) * vecLength(trf.z);
    return !(std::abs(trf.determinant()) > kTolerance * box);
}

void IFCImportTrfScope::pushTrf(const Trf& trf) {
    if (flattensSpace(trf)) return dbgWarn("invalid trf with det=0");
    if (trf.isIdentity()) return;
    if (info_) {
        info_->pushTrf(trf);
        ++pushed_;
    }
    own_ = Trf::concatTrf(own_, trf);
}

Trf IFCImportTrfScope::getTrf(Of of) const {
    if (info_ && of == Of::Everything) {
        return {info_->transformVectorIfNecessary({1, 0, 0}), info_->transformVectorIfNecessary({0, 1, 0}),
                info_->transformVectorIfNecessary({0, 0, 1}), info_->transformPointIfNecessary({})};
    }
    Trf inFeet = own_;
    inFeet.origin *= lengthScale_;
    return inFeet;
}
