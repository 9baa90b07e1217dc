// Optional attribute values, as the toolkit returns them.
//
//   EDMReal depth;
//   solid.get("Depth", depth);
//   if (depth.hasValue()) extrude(depth.value);
#pragma once

#include "IFCCharBuffer.h"

struct EDMInteger {
    EDMInteger() = default;
    explicit EDMInteger(int v) : isSet(true), value(v) {}
    bool hasValue() const { return isSet; }

    bool isSet = false;
    int value = 0;
};

struct EDMReal {
    EDMReal() = default;
    explicit EDMReal(double v) : isSet(true), value(v) {}
    bool hasValue() const { return isSet; }

    bool isSet = false;
    double value = 0.0;
};

// `code` is 2 for true and 0 for false, as in the toolkit, and 1 without a value.
struct EDMBoolean {
    EDMBoolean() = default;
    explicit EDMBoolean(bool v) : isSet(true), code(v ? 2 : 0) {}
    bool hasValue() const { return isSet; }
    bool isTrue() const { return isSet && code == 2; }

    bool isSet = false;
    int code = 1;
};

enum class IFCLogical : int { False = 0, Unknown = 1, True = 2 };

struct EDMLogical {
    EDMLogical() = default;
    explicit EDMLogical(IFCLogical v) : isSet(true), code(static_cast<int>(v)) {}
    bool hasValue() const { return isSet; }

    bool isSet = false;
    int code = 1;
};

// Texts and enumeration literals.
using EDMString = IFCCharBuffer;
