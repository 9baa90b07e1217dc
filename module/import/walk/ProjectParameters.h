#pragma once

#include "host/document/model/ADocument.h"

// Sets a text of the whole project, such as its address. Does nothing in the document of a family, which has no project
// data.
void setProjectParameter(ADocument& document, ElementId parameter, const AString& text);
