/*
 * Collects what is wrong in a STEP file and turns it into lines of a log. While findings come in,
 * only numbers and places are kept: add and append count all of them but list no more than
 * FileLog::kListed. report then does the costly part once, for the listed ones: it sorts them by
 * place, reads the file again for line numbers and excerpts, and takes the words from kRows. What
 * was counted but not listed reaches the log as two totals.
 */
#include "sdai/StepFaults.h"

#include <algorithm>
#include <string>

namespace sdai {
namespace {

enum Shows { kText, kTarget, kNothing };    // what follows the words: the file's own text, or a number

// isError decides both which counter a finding raises and whether the log gets it as an error or a
// warning. The words must read on into what describe appends: " #12" for kTarget, a colon and the
// file's text for kText.
struct Row {
    StepFault fault;
    bool isError;
    Shows shows;
    const char* words;
};

// The position of a row is the number of its fault, because rowOf uses the fault as an index. A
// new fault needs its row at the same position as in StepFault.
constexpr Row kRows[] = {
    {StepFault::Unreadable,     true,  kText,    "can't be read, left out"},
    {StepFault::UnknownEntity,  true,  kText,    "the schema has no such entity, left out"},
    {StepFault::MixedEntities,  true,  kText,    "no entity is all of these, left out"},
    {StepFault::TooFewValues,   true,  kText,    "values are missing at the end"},
    {StepFault::TooManyValues,  true,  kText,    "has more values than attributes, the rest left out"},
    {StepFault::NumberTwice,    true,  kTarget,  "the number is taken or no number, kept as"},
    {StepFault::NumberTooLarge, true,  kText,    "refers to a number that is too large, left out"},
    {StepFault::RealTooLarge,   true,  kText,    "is beyond all numbers, left out"},
    {StepFault::NoSuchInstance, true,  kTarget,  "refers to what isn't there, left out:"},
    {StepFault::EndMissing,     true,  kNothing, "the file ends before its end mark, so something may be missing"},
    {StepFault::UnknownAttribute, true, kText,   "the entity has no such attribute, left out"},
    {StepFault::SecondValue,    true,  kText,    "has a value already, the second left out"},
    {StepFault::Misplaced,      true,  kText,    "doesn't belong here, left out"},
    {StepFault::AbstractEntity, false, kText,    "the entity is abstract"},
    {StepFault::WrongKind,      false, kText,    "isn't what the schema wants here"},
    {StepFault::WrongReference, false, kTarget,  "the schema wants another entity here than that of"},
    {StepFault::TypeMissing,    false, kText,    "should name its type"},
    {StepFault::UnknownType,    false, kText,    "the schema has no such type, kept without its name"},
    {StepFault::UnknownLiteral, false, kText,    "isn't one of the schema's literals"},
    {StepFault::DerivedValue,   false, kText,    "is derived, the value left out"},
    {StepFault::ValueMissing,   false, kText,    "is empty"},
    {StepFault::Ignored,        false, kText,    "is not known here, left out"},
};
// Stops the build when a row is out of order; otherwise findings would get the words and the
// severity of another fault.
static_assert([] {
    for (std::size_t i = 0; i < std::size(kRows); ++i) {
        if (kRows[i].fault != StepFault(i)) return false;
    }
    return true;
}());

const Row& rowOf(const StepFinding& finding) { return kRows[static_cast<std::size_t>(finding.fault)]; }

// Walks through the file once. Places come in ascending order.
class Places {
public:
    explicit Places(const StepFile& file) : file_(file) { buffer_.resize(kStretch); }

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
        // At most 60 characters, fewer near the end of the file, where read returns less. Without
        // a line break among them, find_first_of returns npos and all of them are kept.
        std::string text(60, ' ');
        text.resize(file_.read(place, text.data(), text.size()));
        return text.substr(0, text.find_first_of("\r\n"));
    }

private:
    // Bytes read at a time, 262144, so that counting lines in a large file needs only this much
    // memory.
    static constexpr std::size_t kStretch = 1 << 18;

    const StepFile& file_;
    std::string buffer_;
    std::uint64_t counted_ = 0;
    std::uint64_t line_ = 1;
};

// "IfcWall.Name: should name its type: 5.,$,$);"
std::string describe(const StepFinding& finding, const Places& places, const Schema& schema) {
    std::string text;
    // A finding without an entity starts with the words at once: "refers to what isn't there, left
    // out: #12". The attribute counts only together with an entity, whose list it indexes.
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

}  // namespace

void StepFindings::add(const StepFinding& finding) {
    ++(rowOf(finding).isError ? errors_ : warnings_);
    // Later findings still raise the counters above, so the totals stay exact when the list is
    // full.
    if (listed_.size() < FileLog::kListed) listed_.push_back(finding);
}

void StepFindings::append(const StepFindings& others) {
    errors_ += others.errors_;
    warnings_ += others.warnings_;
    // add and append both stop at kListed, so the subtraction can't wrap. With room for 3 and 5
    // findings to come, the first 3 are copied.
    const std::size_t room = std::min(FileLog::kListed - listed_.size(), others.listed_.size());
    listed_.insert(listed_.end(), others.listed_.begin(), others.listed_.begin() + static_cast<std::ptrdiff_t>(room));
}

void StepFindings::clear() { *this = {}; }

void report(const StepFindings& findings, const StepFile& file, const Schema& schema, FileLog& log) {
    std::vector<StepFinding> listed = findings.listed();
    // Places only moves forward, and the findings may have been listed in another order than that
    // of the file. Those at the same place keep their order.
    std::stable_sort(listed.begin(), listed.end(), [](const auto& a, const auto& b) { return a.place < b.place; });
    // Starts with the totals and loses one for each finding logged. Of 7 errors with 5 listed, 2
    // are left for addUnlisted.
    std::uint64_t errors = findings.errors(), warnings = findings.warnings();
    Places places(file);
    for (const StepFinding& finding : listed) {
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

}  // namespace sdai
