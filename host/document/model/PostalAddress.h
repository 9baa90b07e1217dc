// The address of a site or building in an imported file.
#pragma once

#include <vector>

#include "host/base/AString.h"

struct PostalAddress {
    AString purpose, userDefinedPurpose, description;    // a purpose is "OFFICE", for example
    AString internalLocation;                            // such as "Gate 2"
    std::vector<AString> lines;
    AString postalBox, town, region, postalCode, country;

    AString getLinesAndPostalBox() const;
    AString getPlaceName() const;    // town, region and country: "Ulm, Swabia Germany"
    bool isEmpty() const {
        return internalLocation.empty() && postalCode.empty() && getLinesAndPostalBox().empty() &&
               getPlaceName().empty();
    }
};
