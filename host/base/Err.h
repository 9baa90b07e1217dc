// The result of an operation that can fail: 0 is success.
//
//   if (Err err = door.setHostId(wall)) return err;
//
// The compiler warns about calls that ignore the result, except in tests. If it really doesn't matter, cast it to void
// and say why.
#pragma once

class [[nodiscard]] Err {
public:
    constexpr Err(int code = 0) : code_(code) {}    // implicit, so that functions can return 0 or a code

    constexpr explicit operator bool() const { return code_ != 0; }
    constexpr int getCode() const { return code_; }

    friend constexpr bool operator==(const Err&, const Err&) = default;

private:
    int code_;
};

// The codes of Err. External callers rely on the numbers that some functions return, so one number may have several
// names. A plain 1 is a failure whose reason no caller needs.
enum ErrCode : int {
    // Operations on solids
    kSolidOk = 0,              // the result may be empty or unchanged
    kSolidFailed = 1,          // the result can't be calculated; the first operand of a boolean is unchanged
    kSolidBadInput = 5,        // an argument is unusable, such as an open solid or an empty profile
    kSolidTookTooLong = 26,    // it took or would take too long; the first operand is unchanged

    // Sketches, and the bodies made from them
    kSketchShortCurve = 9,
    kSketchEmpty = 14,           // no usable outline or path
    kSketchOpen = 15,            // some curves are part of no closed loop
    kSketchCrosses = 16,         // loops cross or touch each other or themselves
    kSketchCurveRefused = 20,    // a curve is off the plane, or a swept blend has the wrong number of curves or loops

    // Building a family, and unusable arguments anywhere
    kFamilyUnchanged = 1,
    kBadInput = 5,    // no document, no edited family, or an unsuitable argument
    kUnknownFamilyType = 11,
    kNameIsTaken = 13,
    kFamilyIsLocked = 95,

    // Setting a parameter
    kParameterRefused = 1,    // the element can't take the parameter or the value
    kNoSuchParameter = 11,    // elements of this category have no such parameter

    // Reading a value
    kWrongKindOfValue = 11,

    // Reading from a file
    kNotImported = 1,
    kRecordRefused = 5,    // the IFCImportData doesn't accept the shape, for example because it is too thin
    kSweepFailed = 6,
    kDegenerateCurve = 9,
    kUnsupported = 97,    // the import doesn't read this kind of data
    kSelfIntersecting = 14,
    kOpenProfile = 20,
    kImportCancelled = 42,    // by the user; ends the import
    kEmptyShape = 98,         // nothing is left of a shape; see IFCImportData::reason

    // Creating an element from imported data
    kNothingToCreate = 7,    // no element is needed; not a failure
    kInvalidCreator = 10,
    kCreatorBusy = 52,    // the element is being created already, further up the call stack
};

const char* getText(Err err);    // such as "cancelled", for messages
