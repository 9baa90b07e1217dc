#include "IFCWarningAString.h"

namespace {
constinit int comparedLength = -1;
}

IFCWarningAStringCompareLengthSetter::IFCWarningAStringCompareLengthSetter(int length) : previous_(comparedLength) {
    comparedLength = length;
}

IFCWarningAStringCompareLengthSetter::~IFCWarningAStringCompareLengthSetter() { comparedLength = previous_; }

bool operator<(const IFCWarningAString& a, const IFCWarningAString& b) {
    const std::size_t length = comparedLength > 0 ? comparedLength : AString::npos;
    const bool onlyBeginnings = a.length() >= length && b.length() >= length;
    return onlyBeginnings ? a.view().substr(0, length) < b.view().substr(0, length) : a.view() < b.view();
}
