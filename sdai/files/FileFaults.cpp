#include "sdai/files/FileFaults.h"

#include <algorithm>
#include <string>

namespace sdai {
namespace {

enum Detail { kText, kNumber, kNothing };    // what follows the message: text from the file, a number, or nothing

struct FaultDescription {
    FileFault fault;
    bool isError;
    Detail detail;
    const char* message;
};

// clang-format off
constexpr FaultDescription kFaultDescriptions[] = {
    {FileFault::Unreadable,       true,  kText,    "can't be read, left out"},
    {FileFault::UnknownEntity,    true,  kText,    "the schema has no such entity, left out"},
    {FileFault::MixedEntities,    true,  kText,    "no entity combines all of these, left out"},
    {FileFault::TooFewValues,     true,  kText,    "values are missing at the end"},
    {FileFault::TooManyValues,    true,  kText,    "has more values than attributes, the rest was left out"},
    {FileFault::InvalidStepId,    true,  kNumber,  "the number is invalid or already in use, replaced by"},
    {FileFault::StepIdTooLarge,   true,  kText,    "refers to a number that is too large, left out"},
    {FileFault::RealTooLarge,     true,  kText,    "is too large for a number, left out"},
    {FileFault::NoSuchInstance,   true,  kNumber,  "refers to a missing instance, left out:"},
    {FileFault::EndMissing,       true,  kNothing, "the end mark is missing, so the file may be incomplete"},
    {FileFault::DataAfterEnd,     true,  kText,    "comes after the end of the model, left out"},
    {FileFault::UnknownAttribute, true,  kText,    "the entity has no such attribute, left out"},
    {FileFault::SecondValue,      true,  kText,    "has a value already, so this one was left out"},
    {FileFault::Misplaced,        true,  kText,    "doesn't belong here, left out"},
    {FileFault::MemberMissing,    true,  kText,    "a member of the list is missing"},
    {FileFault::AbstractEntity,   false, kText,    "the entity is abstract"},
    {FileFault::TooManyMembers,   false, kText,    "has more members than the schema allows"},
    {FileFault::WrongKind,        false, kText,    "isn't of the type that the schema requires"},
    {FileFault::WrongReference,   false, kNumber,  "the schema doesn't allow a reference to"},
    {FileFault::TypeMissing,      false, kText,    "lacks the name of its type"},
    {FileFault::UnknownType,      false, kText,    "the schema has no such type, so only the value was kept"},
    {FileFault::UnknownLiteral,   false, kText,    "isn't one of the schema's literals"},
    {FileFault::DerivedValue,     false, kText,    "is derived, so the value was left out"},
    {FileFault::ValueMissing,     false, kText,    "is empty"},
    {FileFault::UnknownElement,   false, kText,    "is unknown, left out"},
};
// clang-format on
static_assert([] {
    for (std::size_t i = 0; i < std::size(kFaultDescriptions); ++i) {
        if (kFaultDescriptions[i].fault != FileFault(i)) return false;
    }
    return true;
}());

const FaultDescription& descriptionOf(const Finding& finding) {
    return kFaultDescriptions[static_cast<std::size_t>(finding.fault)];
}

// Finds the line numbers of positions in a file, in one pass, so positions must be in ascending order.
class LineFinder {
public:
    explicit LineFinder(const SourceFile& file) : file_(file) { buffer_.resize(kChunkSize); }

    std::uint64_t lineOf(std::uint64_t offset) {
        while (countedBytes_ < offset) {
            const std::size_t wanted = std::min<std::uint64_t>(offset - countedBytes_, kChunkSize);
            const std::size_t got = file_.read(countedBytes_, buffer_.data(), wanted);
            if (got == 0) break;    // the file has shrunk meanwhile, or can't be read
            line_ += static_cast<std::uint64_t>(std::count(buffer_.data(), buffer_.data() + got, '\n'));
            countedBytes_ += got;
        }
        return line_;
    }

    // Returns the text at a position, up to the end of its line, but at most 60 bytes.
    std::string textAt(std::uint64_t offset) const {
        std::string text(60, ' ');
        text.resize(file_.read(offset, text.data(), text.size()));
        return text.substr(0, text.find_first_of("\r\n"));
    }

private:
    static constexpr std::size_t kChunkSize = 1 << 18;

    const SourceFile& file_;
    std::string buffer_;
    std::uint64_t countedBytes_ = 0;
    std::uint64_t line_ = 1;
};

// Returns a text like "IfcPropertySingleValue.NominalValue: lacks the name of its type: 5.,$);".
std::string describe(const Finding& finding, const LineFinder& lines, const Schema& schema) {
    std::string text;
    if (finding.entity != kNone) {
        const Entity& entity = schema.entities()[finding.entity];
        text = entity.name;
        if (finding.attribute != kNone) text += '.' + entity.attributes[finding.attribute].name;
        text += ": ";
    }
    const FaultDescription& description = descriptionOf(finding);
    text += description.message;
    if (description.detail == kNumber) text += " #" + std::to_string(finding.target);
    if (description.detail == kText) text += ": " + lines.textAt(finding.offset);
    return text;
}

}    // namespace

void Findings::add(const Finding& finding) {
    ++(descriptionOf(finding).isError ? errors_ : warnings_);
    if (listed_.size() < FileLog::kMaxListed) listed_.push_back(finding);
}

void Findings::append(const Findings& others) {
    errors_ += others.errors_;
    warnings_ += others.warnings_;
    const std::size_t count = std::min(FileLog::kMaxListed - listed_.size(), others.listed_.size());
    listed_.insert(listed_.end(), others.listed_.begin(), others.listed_.begin() + static_cast<std::ptrdiff_t>(count));
}

void Findings::clear() { *this = {}; }

void report(const Findings& findings, const SourceFile& file, const Schema& schema, FileLog& log) {
    std::vector<Finding> listed = findings.listed();
    std::stable_sort(listed.begin(), listed.end(), [](const auto& a, const auto& b) { return a.offset < b.offset; });
    std::uint64_t errors = findings.errors(), warnings = findings.warnings();
    LineFinder lines(file);
    for (const Finding& finding : listed) {
        const std::uint64_t line = lines.lineOf(finding.offset);
        const std::string text = describe(finding, lines, schema);
        if (descriptionOf(finding).isError) {
            log.error(line, finding.instance, text);
            --errors;
        } else {
            log.warning(line, finding.instance, text);
            --warnings;
        }
    }
    log.addUnlisted(errors, warnings);
}

}    // namespace sdai
