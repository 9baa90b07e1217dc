#include "IFCLabel.h"

#include "module/toolkit/PublicCall.h"

IFCLabel::IFCLabel(const AString& text) : text_(text) {}

IFCLabel::IFCLabel(const char* utf8) {
    requireArgument(utf8, "pChar");
    text_ = IFCCharBuffer(utf8);
}

void IFCLabel::setLabel(const char* utf8) {
    requireArgument(utf8, "pHnd");
    text_ = IFCCharBuffer(utf8);
}

OwnerReturn<IFCLabel> IFCLabel::create() { return OwnerReturn<IFCLabel>(new IFCLabel); }
OwnerReturn<IFCLabel> IFCLabel::create(const AString& text) { return OwnerReturn<IFCLabel>(new IFCLabel(text)); }
