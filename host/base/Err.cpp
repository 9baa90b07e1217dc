#include "host/base/Err.h"

// Returns the text for the error's number. If that has several names, its text must fit all of them.
const char* getText(Err err) {
    switch (err.getCode()) {
            // clang-format off
    case 0:                    return "done";
    case kSolidBadInput:       return "invalid input";
    case kSweepFailed:         return "the sweep failed";
    case kNothingToCreate:     return "there is nothing to create";
    case kDegenerateCurve:     return "a curve is too short";
    case kInvalidCreator:      return "incomplete data";
    case kNoSuchParameter:     return "there is no such type, parameter or kind of value";
    case kUnsupported:         return "not supported";
    case kNameIsTaken:         return "the name is already in use";
    case kSelfIntersecting:    return "the outline encloses no area";
    case kSketchOpen:          return "the outline is open";
    case kSketchCrosses:       return "the outline crosses itself";
    case kOpenProfile:         return "a curve doesn't fit into the outline";
    case kSolidTookTooLong:    return "it took too long";
    case kImportCancelled:     return "cancelled";
    case kCreatorBusy:         return "it refers to itself";
    case kFamilyIsLocked:      return "the family is locked";
    case kEmptyShape:          return "the shape is empty";
    default:                   return "failed";
            // clang-format on
    }
}
