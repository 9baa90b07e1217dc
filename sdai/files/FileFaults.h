// What a file does wrong: noted cheaply where it is met, put in words at the end for the few that a log lists.
#pragma once

#include <cstdint>
#include <vector>

#include "sdai/files/FileLog.h"
#include "sdai/files/SourceFile.h"
#include "sdai/schema/Schema.h"

namespace sdai {

// In the order of their texts in FileFaults.cpp.
enum class FileFault : std::uint8_t {
    // Errors: the file says something that the model can't hold.
    Unreadable,
    UnknownEntity,
    MixedEntities,
    TooFewValues,
    TooManyValues,
    NumberTwice,
    NumberTooLarge,
    RealTooLarge,
    NoSuchInstance,
    EndMissing,
    BehindEnd,
    UnknownAttribute,
    SecondValue,
    Misplaced,
    MemberMissing,
    // Warnings: the model holds it, but the schema has it otherwise.
    AbstractEntity,
    TooManyMembers,
    WrongKind,
    WrongReference,
    TypeMissing,
    UnknownType,
    UnknownLiteral,
    DerivedValue,
    ValueMissing,
    Ignored,
};

struct Finding {
    FileFault fault;
    std::uint16_t attribute = kNone;
    EntityIndex entity = kNone;
    std::uint32_t instance = 0;    // its number in the file
    std::uint32_t target = 0;      // another number that the text names
    std::uint64_t place = 0;       // in the file
};

// The findings of one part of a file, in its order.
class Findings {
public:
    void add(const Finding& finding);
    void append(const Findings& others);
    void clear();

    bool empty() const { return errors_ + warnings_ == 0; }
    std::uint64_t errors() const { return errors_; }
    std::uint64_t warnings() const { return warnings_; }
    const std::vector<Finding>& listed() const { return listed_; }    // as many as a log has room for

private:
    std::uint64_t errors_ = 0;
    std::uint64_t warnings_ = 0;
    std::vector<Finding> listed_;
};

// Puts them in the log with their lines, for which the file is looked through once more.
void report(const Findings& findings, const SourceFile& file, const Schema& schema, FileLog& log);

}    // namespace sdai
