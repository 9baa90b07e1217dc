#include "module/import/walk/PostalAddress.h"

#include "host/document/model/BuiltInParameters.h"
#include "host/elements/terrain/GeoLocation.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ImportSession.h"
#include "module/import/walk/ProjectParameters.h"

PostalAddress readPostalAddress(const IFCAnyHandle& address) {
    PostalAddress result;
    result.purpose = address.getEnum("Purpose");
    result.userDefinedPurpose = address.getString("UserDefinedPurpose");
    result.description = address.getString("Description");
    result.internalLocation = address.getString("InternalLocation");
    address.get("AddressLines", result.lines);
    result.postalBox = address.getString("PostalBox");
    result.town = address.getString("Town");
    result.region = address.getString("Region");
    result.postalCode = address.getString("PostalCode");
    result.country = address.getString("Country");
    return result;
}

PostalAddress processIFCPostalAddress(const IFCAnyHandle& address, ImportSession& session) {
    if (!address.hasValue()) {
        giveExpectedValueWarning(address, kNoHandle);
        return {};
    }
    ADocument& document = *session.getDocument();
    PostalAddress postalAddress = readPostalAddress(address);
    if (const AString text = postalAddress.getLinesAndPostalBox(); !text.empty())
        setProjectParameter(document, PROJECT_ADDRESS, text);
    if (!postalAddress.postalCode.empty()) setProjectParameter(document, PROJECT_POSTAL_CODE, postalAddress.postalCode);
    if (const AString place = postalAddress.getPlaceName(); !place.empty()) {
        GeoLocation& location = GeoLocation::getActiveLocationForWrite(document);
        GeoSite site = location.getGeoSite();
        site.placeName = place;
        location.setGeoSite(site);
    }
    return postalAddress;
}
