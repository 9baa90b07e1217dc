// Reads text styles: font, size and colour.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ItfGenericError.h"

class ImportSession;
struct StyledTarget;

// Gives the text of the target a text type with this appearance, and adds the type if there is none. Fails, and changes
// nothing, for styles without a font or size.
Err processIFCTextStyle(const IFCAnyHandle& style, ImportSession& session, const StyledTarget& target);
