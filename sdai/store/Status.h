// The basis of all calls of the toolkit: their status, memory for callers, and hooks that let tests simulate failures.
#pragma once

#include <cstddef>
#include <string>
#include <string_view>

#include "sdai/sdai.h"

namespace sdai {

// Status codes in addition to those of SdaiError.
enum Refusal : int {
    kNotOpen = 1001,    // database, repository or model
    kBadFile,           // can't be opened, read or written
    kBadSyntax,         // not well formed
    kNoSuchSchema,
    kAbstractEntity,
    kWrongKind,    // a value doesn't fit the attribute, or an argument is invalid
    kNoSuchLiteral,
    kNoSuchAggregate,
    kNoSuchIterator,
    kIndexOutside,
    kNoSuchOwner,    // attribute access on an instance that doesn't exist
    kReadOnly,
    kExistsAlready,      // a database or model of that name exists, or a database is open
    kAmbiguousSelect,    // the select needs the name of the value's type
    kInternalFault,      // a bug in the toolkit
};

void setStatus(int code);
// `reason` replaces the code's usual text in edmiGetErrorText, until the status changes.
void setStatus(int code, std::string reason);
void setStatusOfException();    // call it inside a catch clause
int status();

// Sets the status and returns the result.
//
//   if (!model) return refuse(kNotOpen, SdaiInstance{0});
template <class Result>
Result refuse(int code, Result result) {
    setStatus(code);
    return result;
}

extern int currentStatus;
extern bool areCallsWatched;
bool beginWatchedCall(const char* operation);
// Clears the status. If a test has requested a failure with failCall, sets its code instead and returns false. Every
// call that sets the status starts with this. Inline, because a large import makes millions of calls.
inline bool beginCall(const char* operation) {
    if (areCallsWatched) [[unlikely]]
        return beginWatchedCall(operation);
    currentStatus = sdaiOK;
    return true;
}

// Reports every call from now on to the tests and the trace. This is off by default, for speed.
void watchCalls();

// Runs the body of a call and turns exceptions into a status. Running out of memory has a status of its own.
//
//   SdaiInstance sdaiCreateInstanceBN(SdaiModel model, const char* entityName) {
//       return call("sdaiCreateInstanceBN", SdaiInstance{0}, [&] { ... });
//   }
template <class Result, class Body>
Result call(const char* operation, Result resultOnFailure, Body&& body) noexcept {
    if (!beginCall(operation)) return resultOnFailure;
    try {
        return body();
    } catch (...) {
        setStatusOfException();
        return resultOnFailure;
    }
}
template <class Body>
void call(const char* operation, Body&& body) noexcept {
    call(operation, 0, [&] {
        body();
        return 0;
    });
}

// Converts a name or text from a caller. Null counts as empty.
inline std::string_view toStringView(const char* text) { return text ? std::string_view(text) : std::string_view(); }

// Allocates memory for the caller, who must release it with edmiFree.
void* allocateForCaller(std::size_t bytes);
char* copyForCaller(std::string_view text);

// Lets tests simulate failures and count calls. Counting starts with the first call of reset or failCall.
namespace testing {
// Makes the n-th call of the operation from now on (1: the next) fail with this code, without doing anything.
void failCall(std::string_view operation, int nth, int code);
void reset();
int callsSinceReset();    // all operations but sdaiErrorQuery and edmiGetErrorText
int callsSinceReset(std::string_view operation);
int unreleasedBlocks();    // memory blocks that callers still have to release
int countOpenIterators();
}    // namespace testing

}    // namespace sdai
