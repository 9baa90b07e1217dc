#pragma once

#include "host/document/model/PostalAddress.h"

class IFCAnyHandle;
class ImportSession;

PostalAddress readPostalAddress(const IFCAnyHandle& address);

// Sets the address, place name and postal code of the project, as far as the file gives them. Returns all attributes of
// the address, for the next export.
PostalAddress processIFCPostalAddress(const IFCAnyHandle& address, ImportSession& session);
