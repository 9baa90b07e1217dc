// EDMSelects whose kind is fixed, whatever they are created from: EDMSelectReal(2) is a real.
//
//   IFCValue width;
//   width.setEDMVal(new EDMSelectReal(2));
#pragma once

#include "EDMSelect.h"

// clang-format off
struct EDMSelectInteger  : EDMSelect { explicit EDMSelectInteger(int value)                  : EDMSelect(value) {} };
struct EDMSelectReal     : EDMSelect { explicit EDMSelectReal(double value)                  : EDMSelect(value) {} };
struct EDMSelectBoolean  : EDMSelect { explicit EDMSelectBoolean(const EDMBoolean& value)    : EDMSelect(value) {} };
struct EDMSelectString   : EDMSelect { explicit EDMSelectString(const AString& text)         : EDMSelect(text) {} };
struct EDMSelectInstance : EDMSelect { explicit EDMSelectInstance(const IFCAnyHandle& value) : EDMSelect(value) {} };
// clang-format on
