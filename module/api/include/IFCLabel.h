// An optional text: names, descriptions, tags, GlobalIds. The empty text is a value; only a label made without a
// text has none, and then leaves its attribute unset.
//
//   file.createProperty(handle, "FireRating", IFCLabel());
#pragma once

#include "IFCCharBuffer.h"
#include "QuorbinApi.h"
#include "host/base/AString.h"
#include "host/base/OwnerReturn.h"
#include "host/base/ReferenceableClass.h"

class Element;

class QUORBIN_API IFCLabel : public ReferenceableClass {
public:
    IFCLabel() = default;
    IFCLabel(const AString& text);
    // Throws an ArgumentNullException for null.
    IFCLabel(const char* utf8);
    // Without a value for the empty text.
    static IFCLabel unlessEmpty(const AString& text) { return text.empty() ? IFCLabel() : IFCLabel(text); }
    static OwnerReturn<IFCLabel> create();
    static OwnerReturn<IFCLabel> create(const AString& text);

    // A new GlobalId of 22 characters, and the one that an element keeps or gets.
    static OwnerReturn<IFCLabel> createGUID();
    static OwnerReturn<IFCLabel> createGUID(const Element* element);

    bool hasValue() const { return text_.hasValue(); }
    void setLabel(const char* utf8);
    AString getString() const { return text_.toAString(); }
    // UTF-8, as the toolkit takes it; null without a value.
    const char* text() const { return text_.text(); }

    IFCLabel* __cloneForAPIOnly() const { return new IFCLabel(*this); }

private:
    IFCCharBuffer text_;
};
