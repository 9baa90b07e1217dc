#include "IFCWarningAString.h"

namespace {
constinit int compareLength = -1;
}

IFCWarningAStringCompareLengthSetter::IFCWarningAStringCompareLengthSetter(int length) : previous_(compareLength) {
    compareLength = length;
}

IFCWarningAStringCompareLengthSetter::~IFCWarningAStringCompareLengthSetter() { compareLength = previous_; }

bool operator<(const IFCWarningAString& a, const IFCWarningAString& b) {
    const std::size_t length = compareLength > 0 ? compareLength : AString::npos;
    const bool onlyBeginnings = a.length() >= length && b.length() >= length;
    return onlyBeginnings ? a.view().substr(0, length) < b.view().substr(0, length) : a.view() < b.view();
}
