// Checks of arguments and state, which the public interface promises. Functions begin with them:
//
//   void IFCLabel::setLabel(const char* utf8) {
//       requireArgument(utf8, "pHnd");
//       ...
//   IFCAnyHandle IFCFileOwner::createStyle(...) {
//       requireTransaction(isTransactionStarted());
//       return publicCall([&] { return setStyleForRepresentationItem(...); });
//   }
//
// Callers get exceptions about their own mistakes unchanged. If the mistake was made by a function of the module that
// called another one, `publicCall` throws an InternalException instead, which names the function that refused the call.
// Functions that call no other public function don't need `publicCall`.
#pragma once

#include "module/toolkit/ToolkitErrors.h"

// If the argument is null, throws an ArgumentNullException with its name.
inline void requireArgument(const void* argument, const char* name,
                            const FunctionId& caller = std::source_location::current()) {
    if (!argument) throw ArgumentNullException(caller, name);
}

inline void requireTransaction(bool started, const FunctionId& caller = std::source_location::current()) {
    if (!started) throw InvalidOperationException(caller, "A transaction is required for this operation.");
}

// Must be called from a catch block. Rethrows the exception or, as described above, throws an InternalException
// instead.
[[noreturn]] void translateException(const FunctionId& publicFunction);

template <class Body>
auto publicCall(const Body& body, const FunctionId& caller = std::source_location::current()) {
    try {
        return body();
    } catch (...) {
        translateException(caller);
    }
}
