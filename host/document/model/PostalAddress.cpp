/*
 * Builds the texts of an address with one helper, which skips empty parts together with their
 * separators.
 */
#include "host/document/model/PostalAddress.h"

static AString join(const AString& separator, const std::vector<AString>& parts) {
    AString joined;
    for (const AString& part : parts) {
        if (!joined.empty() && !part.empty()) joined += separator;
        joined += part;
    }
    return joined;
}

AString PostalAddress::getLinesAndPostalBox() const { return join("\n", {join("\n", lines), postalBox}); }

// Without a region, "Ulm" and "Germany" give "Ulm, Germany".
AString PostalAddress::getPlaceName() const { return join(", ", {town, join(" ", {region, country})}); }
