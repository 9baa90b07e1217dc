// Where a site or a building is, as another program told it. Users read the address in one text and the
// place in another.
#pragma once

#include <vector>

#include "host/base/AString.h"

struct PostalAddress {
    AString purpose, userDefinedPurpose, description;    // "OFFICE"
    AString internalLocation;                            // "Gate 2"
    std::vector<AString> lines;
    AString postalBox, town, region, postalCode, country;

    AString getText() const;         // a line each, and the postal box
    AString getPlaceName() const;    // "Ulm, Swabia Germany"
    bool isEmpty() const {
        return internalLocation.empty() && postalCode.empty() && getText().empty() && getPlaceName().empty();
    }
};
