// Splits an EXPRESS text into words, numbers, strings and symbols. Skips remarks (comments), including nested ones.
#pragma once

#include <cstdint>
#include <string_view>

#include "sdai/schema/Schema.h"

namespace sdai {

// Reports mistakes in an EXPRESS text, with their lines.
class ExpressReport {
public:
    ExpressReport(std::string_view source, SchemaDiagnostics& diagnostics)
        : source_(source), diagnostics_(diagnostics) {}

    // `where` must point into the source.
    void error(std::string_view where, std::string_view message);
    void warning(std::string_view where, std::string_view message);

private:
    void add(std::string_view severity, std::string_view where, std::string_view message);

    std::string_view source_;
    SchemaDiagnostics& diagnostics_;
};

struct Token {
    enum class Kind : std::uint8_t { End, Word, Number, String, Symbol };

    Kind kind = Kind::End;
    std::string_view text;    // points into the source

    bool isSymbol(char symbol) const { return kind == Kind::Symbol && text[0] == symbol; }
    // Ignores case.
    bool isWord(std::string_view keyword) const;
};

class ExpressLexer {
public:
    // The source must outlive the lexer and its tokens.
    ExpressLexer(std::string_view source, ExpressReport& report);

    const Token& current() const { return current_; }
    // Returns the current token and moves to the next.
    Token take();

private:
    void skipBlanksAndRemarks();
    void skipRemark();
    Token read();

    const char* next_;
    const char* end_;
    ExpressReport& report_;
    Token current_;
};

}    // namespace sdai
