#pragma once

#include "host/document/model/ADocument.h"

// Sets a text of the whole project, such as its address. Does nothing in a family, which has none.
void setProjectParameter(ADocument& document, ElementId parameter, const AString& text);
