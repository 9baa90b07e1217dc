// How texts of drawings are written: their font, size and colour.
#pragma once

#include "IFCAnyHandle.h"
#include "host/base/ItfGenericError.h"

class ImportSession;
struct StyledTarget;

// Gives the text of the target a text type of the document that looks so, made when there is none yet. Fails for styles
// without a font or size; the text keeps its type.
Err processIFCTextStyle(const IFCAnyHandle& style, ImportSession& session, const StyledTarget& target);
