// An optional text, for names, descriptions, tags and GlobalIds. An empty text is a value. A label created without a
// text has no value, and leaves its attribute unset.
//
//   // A property without a description:
//   file.createPropertySingleValue("FireRating", IFCLabel(), IFCValue::createAsLabel("F30"), {});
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
    // Returns a label without a value if the text is empty.
    static IFCLabel unlessEmpty(const AString& text) { return text.empty() ? IFCLabel() : IFCLabel(text); }
    static OwnerReturn<IFCLabel> create();
    static OwnerReturn<IFCLabel> create(const AString& text);

    // Returns a new GlobalId of 22 characters.
    static OwnerReturn<IFCLabel> createGUID();
    // Returns the element's permanent GlobalId or, if this export has already used it, a new one.
    static OwnerReturn<IFCLabel> createGUID(const Element* element);

    bool hasValue() const { return text_.hasValue(); }
    void setLabel(const char* utf8);
    AString getString() const { return text_.toAString(); }
    // UTF-8, as the toolkit expects it, or null if there is no value.
    const char* text() const { return text_.text(); }

    IFCLabel* __cloneForAPIOnly() const { return new IFCLabel(*this); }

private:
    IFCCharBuffer text_;
};
