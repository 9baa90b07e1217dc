#pragma once

#include "host/document/model/PostalAddress.h"

class IFCAnyHandle;
class ImportSession;

// All that it says.
PostalAddress readPostalAddress(const IFCAnyHandle& address);

// Where the project is: its address, the name of the place, the postal code. What the file leaves out stays as it was.
// Hands out all that the address says, for the next export.
PostalAddress processIFCPostalAddress(const IFCAnyHandle& address, ImportSession& session);
