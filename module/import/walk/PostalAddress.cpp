#include "module/import/walk/PostalAddress.h"

#include "IFCAnyHandle.h"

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
