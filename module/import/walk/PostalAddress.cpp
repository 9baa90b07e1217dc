#include "module/import/walk/PostalAddress.h"

#include "host/elements/terrain/GeoLocation.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ImportSession.h"
#include "module/import/walk/ProjectParameters.h"

static AString join(const AString& separator, const std::vector<AString>& parts) {
    AString joined;
    for (const AString& part : parts) {
        if (!joined.empty() && !part.empty()) joined += separator;
        joined += part;
    }
    return joined;
}

void importPostalAddress(const IFCAnyHandle& address, ImportSession& session) {
    if (!address.hasValue()) return giveExpectedValueWarning(address, kNoHandle);
    ADocument& document = *session.getDocument();

    std::vector<AString> lines;
    address.get("AddressLines", lines);
    lines.push_back(address.getString("PostalBox"));
    if (const AString text = join("\n", lines); !text.empty()) setProjectParameter(document, PROJECT_ADDRESS, text);
    if (const AString code = address.getString("PostalCode"); !code.empty()) setProjectParameter(document, PROJECT_POSTAL_CODE, code);

    const AString land = join(" ", {address.getString("Region"), address.getString("Country")});
    const AString place = join(", ", {address.getString("Town"), land});
    if (place.empty()) return;
    GeoLocation& location = GeoLocation::getActiveLocationForWrite(document);
    GeoSite site = location.getGeoSite();
    site.placeName = place;
    location.setGeoSite(site);
}
