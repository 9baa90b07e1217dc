// The promises of the public interface, each a line at the head of an operation:
//
//   void IFCLabel::setLabel(const char* utf8) {
//       requireArgument(utf8, "pHnd");
//       ...
//   IFCAnyHandle IFCFileOwner::createWall(...) {
//       requireTransaction(isTransactionStarted_());
//       ...
//   OwnerReturn<IFCFileOwner> IFCFileOwner::create(const IFCFileModelOptions& options) {
//       return publicCall([&] { return create_(options); });
//   }
//
// What a caller did wrong reaches him as it is. An argument or state that was wrong further down, between functions
// of ours, is our mistake: `publicCall` turns it into an InternalException that names the place. An operation that
// calls no other public one needs none of this.
#pragma once

#include "module/toolkit/ToolkitErrors.h"

// An ArgumentNullException with that name.
inline void requireArgument(const void* argument, const char* name,
                            const FunctionId& caller = std::source_location::current()) {
    if (!argument) throw ArgumentNullException(caller, name);
}

inline void requireTransaction(bool started, const FunctionId& caller = std::source_location::current()) {
    if (!started) throw InvalidOperationException(caller, "A transaction is required for this operation.");
}

// Call it while an exception is being handled: throws it on, or an InternalException in its place.
[[noreturn]] void translateException(const FunctionId& publicFunction);

template <class Body>
auto publicCall(const Body& body, const FunctionId& caller = std::source_location::current()) {
    try {
        return body();
    } catch (...) {
        translateException(caller);
    }
}
