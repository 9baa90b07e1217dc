#include "sdai/files/FileFaults.h"

#include <algorithm>
#include <string>

namespace sdai {
namespace {

enum Shows { kText, kTarget, kNothing };    // what follows the words: the file's own text, or a number

struct Row {
    FileFault fault;
    bool isError;
    Shows shows;
    const char* words;
};

// clang-format off
constexpr Row kRows[] = {
    {FileFault::Unreadable,     true,  kText,    "can't be read, left out"},
    {FileFault::UnknownEntity,  true,  kText,    "the schema has no such entity, left out"},
    {FileFault::MixedEntities,  true,  kText,    "no entity is all of these, left out"},
    {FileFault::TooFewValues,   true,  kText,    "values are missing at the end"},
    {FileFault::TooManyValues,  true,  kText,    "has more values than attributes, the rest left out"},
    {FileFault::NumberTwice,    true,  kTarget,  "the number is taken or no number, kept as"},
    {FileFault::NumberTooLarge, true,  kText,    "refers to a number that is too large, left out"},
    {FileFault::RealTooLarge,   true,  kText,    "is beyond all numbers, left out"},
    {FileFault::NoSuchInstance, true,  kTarget,  "refers to what isn't there, left out:"},
    {FileFault::EndMissing,     true,  kNothing, "the file ends before its end mark, so something may be missing"},
    {FileFault::BehindEnd,      true,  kText,    "stands behind the end of the model, left out"},
    {FileFault::UnknownAttribute, true, kText,   "the entity has no such attribute, left out"},
    {FileFault::SecondValue,    true,  kText,    "has a value already, the second left out"},
    {FileFault::Misplaced,      true,  kText,    "doesn't belong here, left out"},
    {FileFault::MemberMissing,  true,  kText,    "a member of the list is missing"},
    {FileFault::AbstractEntity, false, kText,    "the entity is abstract"},
    {FileFault::TooManyMembers, false, kText,    "has more members than the schema allows"},
    {FileFault::WrongKind,      false, kText,    "isn't what the schema wants here"},
    {FileFault::WrongReference, false, kTarget,  "the schema wants another entity here than that of"},
    {FileFault::TypeMissing,    false, kText,    "should name its type"},
    {FileFault::UnknownType,    false, kText,    "the schema has no such type, kept without its name"},
    {FileFault::UnknownLiteral, false, kText,    "isn't one of the schema's literals"},
    {FileFault::DerivedValue,   false, kText,    "is derived, the value left out"},
    {FileFault::ValueMissing,   false, kText,    "is empty"},
    {FileFault::Ignored,        false, kText,    "is not known here, left out"},
};
// clang-format on
static_assert([] {
    for (std::size_t i = 0; i < std::size(kRows); ++i) {
        if (kRows[i].fault != FileFault(i)) return false;
    }
    return true;
}());

const Row& rowOf(const Finding& finding) { return kRows[static_cast<std::size_t>(finding.fault)]; }

// Walks through the file once. Places come in ascending order.
class Places {
public:
    explicit Places(const SourceFile& file) : file_(file) { buffer_.resize(kStretch); }

    std::uint64_t lineOf(std::uint64_t place) {
        while (counted_ < place) {
            const std::size_t wanted = std::min<std::uint64_t>(place - counted_, kStretch);
            const std::size_t got = file_.read(counted_, buffer_.data(), wanted);
            if (got == 0) break;    // the file has shrunk meanwhile
            line_ += static_cast<std::uint64_t>(std::count(buffer_.data(), buffer_.data() + got, '\n'));
            counted_ += got;
        }
        return line_;
    }

    // What stands there, up to the end of its line.
    std::string textAt(std::uint64_t place) const {
        std::string text(60, ' ');
        text.resize(file_.read(place, text.data(), text.size()));
        return text.substr(0, text.find_first_of("\r\n"));
    }

private:
    static constexpr std::size_t kStretch = 1 << 18;

    const SourceFile& file_;
    std::string buffer_;
    std::uint64_t counted_ = 0;
    std::uint64_t line_ = 1;
};

// "IfcWall.Name: should name its type: 5.,$,$);"
std::string describe(const Finding& finding, const Places& places, const Schema& schema) {
    std::string text;
    if (finding.entity != kNone) {
        const Entity& entity = schema.entities()[finding.entity];
        text = entity.name;
        if (finding.attribute != kNone) text += '.' + entity.attributes[finding.attribute].name;
        text += ": ";
    }
    const Row& row = rowOf(finding);
    text += row.words;
    if (row.shows == kTarget) text += " #" + std::to_string(finding.target);
    if (row.shows == kText) text += ": " + places.textAt(finding.place);
    return text;
}

}    // namespace

void Findings::add(const Finding& finding) {
    ++(rowOf(finding).isError ? errors_ : warnings_);
    if (listed_.size() < FileLog::kListed) listed_.push_back(finding);
}

void Findings::append(const Findings& others) {
    errors_ += others.errors_;
    warnings_ += others.warnings_;
    const std::size_t room = std::min(FileLog::kListed - listed_.size(), others.listed_.size());
    listed_.insert(listed_.end(), others.listed_.begin(), others.listed_.begin() + static_cast<std::ptrdiff_t>(room));
}

void Findings::clear() { *this = {}; }

void report(const Findings& findings, const SourceFile& file, const Schema& schema, FileLog& log) {
    std::vector<Finding> listed = findings.listed();
    std::stable_sort(listed.begin(), listed.end(), [](const auto& a, const auto& b) { return a.place < b.place; });
    std::uint64_t errors = findings.errors(), warnings = findings.warnings();
    Places places(file);
    for (const Finding& finding : listed) {
        const std::uint64_t line = places.lineOf(finding.place);
        const std::string text = describe(finding, places, schema);
        if (rowOf(finding).isError) {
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
