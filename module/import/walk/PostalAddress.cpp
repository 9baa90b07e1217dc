#include "module/import/walk/PostalAddress.h"

#include "host/document/model/BuiltInParameters.h"
#include "host/elements/terrain/GeoLocation.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ImportSession.h"
#include "module/import/walk/ProjectParameters.h"

PostalAddress readPostalAddress(const IFCAnyHandle& address) {
    PostalAddress read;
    read.purpose = address.getEnum("Purpose");
    read.userDefinedPurpose = address.getString("UserDefinedPurpose");
    read.description = address.getString("Description");
    read.internalLocation = address.getString("InternalLocation");
    address.get("AddressLines", read.lines);
    read.postalBox = address.getString("PostalBox");
    read.town = address.getString("Town");
    read.region = address.getString("Region");
    read.postalCode = address.getString("PostalCode");
    read.country = address.getString("Country");
    return read;
}

PostalAddress processIFCPostalAddress(const IFCAnyHandle& address, ImportSession& session) {
    if (!address.hasValue()) {
        giveExpectedValueWarning(address, kNoHandle);
        return {};
    }
    ADocument& document = *session.getDocument();
    PostalAddress read = readPostalAddress(address);
    if (const AString text = read.getText(); !text.empty()) setProjectParameter(document, PROJECT_ADDRESS, text);
    if (!read.postalCode.empty()) setProjectParameter(document, PROJECT_POSTAL_CODE, read.postalCode);
    if (const AString place = read.getPlaceName(); !place.empty()) {
        GeoLocation& location = GeoLocation::getActiveLocationForWrite(document);
        GeoSite site = location.getGeoSite();
        site.placeName = place;
        location.setGeoSite(site);
    }
    return read;
}
