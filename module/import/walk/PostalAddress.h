#pragma once

#include "host/document/model/PostalAddress.h"

class IFCAnyHandle;

// All that it says.
PostalAddress readPostalAddress(const IFCAnyHandle& address);
