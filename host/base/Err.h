// The outcome of whatever can fail: 0 is success.
//
//   if (Err err = door.setHostId(wall)) return err;
//
// The compiler refuses a call whose outcome nobody looks at. Where a failure really doesn't matter, (void) and
// a reason say so.
#pragma once

class [[nodiscard]] Err {
public:
    constexpr Err(int code = 0) : code_(code) {}    // implicit, so that functions return 0 or a code

    constexpr explicit operator bool() const { return code_ != 0; }
    constexpr int getCode() const { return code_; }

    friend constexpr bool operator==(const Err&, const Err&) = default;

private:
    int code_;
};

// All codes there are. Callers know some functions by their numbers, so one number may have several names. A plain 1
// says that it failed, where nobody needs to know more.
enum ErrCode : int {
    // of operations on solids
    kSolidOk = 0,              // an empty or an unchanged result included
    kSolidFailed = 1,          // the kernel gave up; the first operand is as it was
    kSolidBadInput = 5,        // an operand is empty, open or not finite
    kSolidTookTooLong = 26,    // a second of computing, as only junk does; the first operand is as it was

    // of sketches, when a body is to be made over them
    kSketchShortCurve = 9,
    kSketchEmpty = 14,      // without any closed loop
    kSketchOpen = 15,       // some curves close no loop
    kSketchCrosses = 16,    // loops cross or touch each other or themselves
    kSketchCurveRefused = 20,

    // of building a family, and wherever callers hand over what can't be used
    kNothingMade = 1,    // by the host
    kBadInput = 5,       // no document, no edited family, something that isn't there or doesn't fit
    kUnknownFamilyType = 11,
    kNameIsTaken = 13,
    kFamilyIsLocked = 95,

    // of setting a parameter
    kParameterRefused = 1,        // read-only, or no such value
    kParameterNotCarried = 11,    // elements of this category have no such parameter

    // of asking for a value
    kOtherKindOfValue = 11,

    // of reading something from a file
    kNotImported = 1,
    kRecordRefused = 5,    // a record can't take the data
    kSweepFailed = 6,
    kDegenerateCurve = 9,
    kUnsupported = 97,    // of a kind that nobody reads
    kSelfIntersecting = 14,
    kOpenProfile = 20,
    kImportCancelled = 42,    // by the user: passed up at once, while other codes cost one thing only
    kEmptyShape = 98,         // the reason is in the record, if one is known

    // of creating an element from what was read
    kNothingToCreate = 7,    // and rightly so
    kInvalidCreator = 10,
    kCreatorBusy = 52,    // it is being created further up
};

const char* getText(Err err);    // "cancelled", for messages and logs
