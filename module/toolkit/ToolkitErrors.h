// Handling of the toolkit's error codes. Toolkit calls return normally, and their code has to be queried at once.
// checkEDMError logs failures as developer warnings, and queryAndThrowEDMError throws.
//
//   sdaiPutAttrBN(id, "Name", sdaiSTRING, "Wall");
//   if (checkEDMError()) dbgWarn("IFC: The wall has no name.");
//
//   SdaiInstance wall = sdaiCreateInstanceBN(model, "IfcWall");
//   queryAndThrowEDMError();    // the exception names this function
#pragma once

#include <initializer_list>
#include <source_location>

#include "host/base/Diagnostics.h"
#include "host/base/Exceptions.h"
#include "sdai/sdai.h"

// Returns the code of the last toolkit call, and remembers it for lastEDMError.
[[nodiscard]] int queryEDMError();
// Returns the code that was queried last.
int lastEDMError();

// Codes that a caller expects and handles.
using EDMCodes = std::initializer_list<int>;
inline constexpr EDMCodes kValueUnset = {sdaiNoSuchInstance, sdaiValueUnset};
inline constexpr EDMCodes kValueUnsetOrNameUnknown = {sdaiNoSuchInstance, sdaiValueUnset, sdaiNoSuchAttribute,
                                                      sdaiNoSuchType};

void warnUnlessAccepted(int code, EDMCodes accepted, std::source_location caller);

// Returns the code of the last toolkit call, and logs a warning unless it's 0 or accepted.
inline int checkEDMError(EDMCodes accepted = {}, std::source_location caller = std::source_location::current()) {
    const int code = queryEDMError();
    if (code != sdaiOK) warnUnlessAccepted(code, accepted, caller);
    return code;
}

// Throw an InvalidOperationException with the toolkit's text for `code`, or for the code of the last toolkit call. Do
// nothing if it's 0.
void throwEDMError(int code, const FunctionId& caller = std::source_location::current());
void queryAndThrowEDMError(const FunctionId& caller = std::source_location::current());
