#pragma once

#include "host/document/model/ADocument.h"

// Texts of the project as a whole: its ids and address. A family has none of them.
void setProjectParameter(ADocument& document, ElementId parameter, const AString& text);
