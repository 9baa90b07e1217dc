// The host's texts by number: extensions, default names and what users read. AString::loadString gives one.
#pragma once

#include "host/base/AString.h"

enum ResourceId : int {
    String_Zolvi_IFCXMLExt = 8686,    // with the dot
    String_Zolvi_IFCZIPExt = 8687,
};

// Replaces a text, for translations and tests; the empty text restores the host's own.
void setResourceText(int resourceId, const AString& text);
