// The one status that every call of the toolkit leaves behind, and hooks by which tests provoke failures.
#pragma once

#include <string_view>

#include "sdai/sdai.h"

namespace sdai {

// The toolkit's own refusals, beside those that callers know by number (SdaiError).
enum Refusal : int {
    kNotOpen = 1001,          // session, database, repository or model
    kBadFile,                 // can't be opened, read or written
    kBadSyntax,               // a file that is not what it should be
    kNoSuchSchema,
    kAbstractEntity,
    kWrongKind,               // the value doesn't fit the attribute
    kNoSuchLiteral,
    kNoSuchAggregate,
    kNoSuchIterator,
    kIndexOutside,
    kNoSuchOwner,             // attribute access on an instance that isn't there
    kReadOnly,
    kAmbiguousSelect,         // a bare value where the select needs a type's name
};

void setStatus(int code);
int status();

// First line of every call: clears the status, and answers false when a test asked this call to fail.
//
//   if (!begin("sdaiCreateInstanceBN")) return 0;
bool begin(const char* operation);

namespace testing {
// The n-th call from now (1: the next) of the operation fails with the code, without doing anything.
void failCall(std::string_view operation, int nth, int code);
void reset();
int callsSinceReset();              // all operations but sdaiErrorQuery and edmiGetErrorText
int callsSinceReset(std::string_view operation);
int liveTexts();                    // handed out and not yet given back with edmiFree
int openIterators();
}  // namespace testing

}  // namespace sdai
