#include "sdai/schema/ExpressLexer.h"

#include <algorithm>
#include <array>

#include "sdai/schema/NameTable.h"

namespace sdai {

namespace {

enum CharacterClass : std::uint8_t { kOther, kBlank, kLetter, kDigit };

constexpr std::array<CharacterClass, 256> kClasses = [] {
    std::array<CharacterClass, 256> classes{};
    for (int c = 0; c <= ' '; ++c) classes[c] = kBlank;
    for (int c = '0'; c <= '9'; ++c) classes[c] = kDigit;
    for (int c = 'A'; c <= 'Z'; ++c) classes[c] = classes[c + 'a' - 'A'] = kLetter;
    classes['_'] = kLetter;
    return classes;
}();

CharacterClass classOf(char c) { return kClasses[static_cast<unsigned char>(c)]; }

// A broken file can have an error on every line. The first few are enough to see what is wrong.
constexpr int kMaxMessages = 50;

}    // namespace

void ExpressReport::add(std::string_view severity, std::string_view where, std::string_view message) {
    if (diagnostics_.errors + diagnostics_.warnings > kMaxMessages) return;
    const auto line = 1 + std::count(source_.data(), where.data(), '\n');
    diagnostics_.text += "line " + std::to_string(line) + ": ";
    diagnostics_.text.append(severity).append(": ").append(message) += '\n';
}

void ExpressReport::error(std::string_view where, std::string_view message) {
    ++diagnostics_.errors;
    add("error", where, message);
}

void ExpressReport::warning(std::string_view where, std::string_view message) {
    ++diagnostics_.warnings;
    add("warning", where, message);
}

bool Token::isWord(std::string_view keyword) const { return kind == Kind::Word && sameName(text, keyword); }

ExpressLexer::ExpressLexer(std::string_view source, ExpressReport& report)
    : next_(source.data()), end_(source.data() + source.size()), report_(report), current_(read()) {}

Token ExpressLexer::take() {
    const Token taken = current_;
    current_ = read();
    return taken;
}

void ExpressLexer::skipBlanksAndRemarks() {
    for (;;) {
        while (next_ < end_ && classOf(*next_) == kBlank) ++next_;
        if (end_ - next_ < 2) return;
        if (next_[0] == '-' && next_[1] == '-') {
            next_ = std::find(next_, end_, '\n');
        } else if (next_[0] == '(' && next_[1] == '*') {
            skipRemark();
        } else {
            return;
        }
    }
}

void ExpressLexer::skipRemark() {
    const char* start = next_;
    int depth = 0;
    while (end_ - next_ >= 2) {
        if (next_[0] == '(' && next_[1] == '*') {
            ++depth;
            next_ += 2;
        } else if (next_[0] == '*' && next_[1] == ')') {
            next_ += 2;
            if (--depth == 0) return;
        } else {
            ++next_;
        }
    }
    next_ = end_;
    report_.error({start, 2}, "this remark never ends");
}

Token ExpressLexer::read() {
    skipBlanksAndRemarks();
    const char* start = next_;
    if (next_ == end_) return {Token::Kind::End, {end_, 0}};
    const auto takeWhile = [&](auto&& belongs) {
        while (next_ < end_ && belongs(*next_)) ++next_;
        return std::string_view(start, static_cast<std::size_t>(next_ - start));
    };

    switch (classOf(*next_)) {
        case kLetter: return {Token::Kind::Word, takeWhile([](char c) { return classOf(c) >= kLetter; })};
        case kDigit: return {Token::Kind::Number, takeWhile([](char c) { return classOf(c) >= kLetter || c == '.'; })};
        default: break;
    }
    ++next_;
    if (*start != '\'') return {Token::Kind::Symbol, {start, 1}};

    // A doubled quote ends the string and starts another, which is harmless because the text isn't used. Strings end
    // with the line, so that a missing quote spoils only one line and not the rest of the file.
    takeWhile([](char c) { return c != '\'' && c != '\n'; });
    if (next_ < end_ && *next_ == '\'') {
        ++next_;
    } else {
        report_.error({start, 1}, "this string never ends");
    }
    return {Token::Kind::String, {start, static_cast<std::size_t>(next_ - start)}};
}

}    // namespace sdai
