// What a product is called in the file. The user's own words come first.
#pragma once

#include "IFCLabel.h"

class Element;
struct Exporter;

struct ProductNames {
    // The exporter is that of the element. What has no name is told apart by its family and number. It has none without a family, and
    // when it came from a file: there it had none either. Parts that nobody has named are numbered, from 1 on.
    ProductNames(const Exporter& exporter, const Element& element, int part = 0);

    IFCLabel name, description, objectType, tag;
};

// What a file left nameless stays so, though the host calls components like their types.
AString getOwnNameOf(const Element& element);
// Or the user's comments, unless these go out as a property.
IFCLabel getDescriptionOf(const Element& element);
// That of its file or, for copies and what was drawn here, its number.
IFCLabel getTagOf(const Element& element);
