// Faults in a file. They are recorded cheaply while reading, and only those that the log lists are put into words.
#pragma once

#include <cstdint>
#include <vector>

#include "sdai/files/FileLog.h"
#include "sdai/files/SourceFile.h"
#include "sdai/schema/Schema.h"

namespace sdai {

// In the order of the messages in FileFaults.cpp.
enum class FileFault : std::uint8_t {
    // Errors: data was lost or changed, or is missing in the file.
    Unreadable,
    UnknownEntity,
    MixedEntities,
    TooFewValues,
    TooManyValues,
    InvalidStepId,
    StepIdTooLarge,
    RealTooLarge,
    NoSuchInstance,
    EndMissing,
    DataAfterEnd,
    UnknownAttribute,
    SecondValue,
    Misplaced,
    MemberMissing,
    // Warnings: the file doesn't follow the schema, but nothing important was lost.
    AbstractEntity,
    TooManyMembers,
    WrongKind,
    WrongReference,
    TypeMissing,
    UnknownType,
    UnknownLiteral,
    DerivedValue,
    ValueMissing,
    UnknownElement,    // an XML element outside the instances
};

struct Finding {
    FileFault fault;
    std::uint16_t attribute = kNone;
    EntityIndex entity = kNone;
    std::uint32_t instance = 0;    // its number in the file
    std::uint32_t target = 0;      // instance number that the message names
    std::uint64_t offset = 0;      // byte offset in the file
};

// The faults in a file or in a part of it.
class Findings {
public:
    void add(const Finding& finding);
    void append(const Findings& others);
    void clear();

    bool empty() const { return errors_ + warnings_ == 0; }
    std::uint64_t errors() const { return errors_; }
    std::uint64_t warnings() const { return warnings_; }
    const std::vector<Finding>& listed() const { return listed_; }    // no more than a log can list

private:
    std::uint64_t errors_ = 0;
    std::uint64_t warnings_ = 0;
    std::vector<Finding> listed_;
};

// Writes the findings to the log with their line numbers, which takes another pass through the file.
void report(const Findings& findings, const SourceFile& file, const Schema& schema, FileLog& log);

}    // namespace sdai
