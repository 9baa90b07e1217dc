#include "sdai/schema/ExpressParser.h"

#include <charconv>

#include "sdai/schema/NameTable.h"

namespace sdai {

namespace {

using std::string_view_literals::operator""sv;
using Kind = Domain::Kind;

// Limits the recursion: a damaged schema could nest lists deeply enough to overflow the stack.
constexpr int kMaxAggregateDepth = 16;

// clang-format off
struct SimpleType { std::string_view word; Kind kind; };
constexpr SimpleType kSimpleTypes[] = {
    {"REAL",    Kind::Real},
    {"INTEGER", Kind::Integer},
    {"STRING",  Kind::String},
    {"BOOLEAN", Kind::Boolean},
    {"LOGICAL", Kind::Logical},
    {"NUMBER",  Kind::Number},
    {"BINARY",  Kind::Binary},
};

struct AggregateType { std::string_view word; SdaiAggregateKind kind; };
constexpr AggregateType kAggregateTypes[] = {
    {"LIST",      sdaiLIST},
    {"SET",       sdaiSET},
    {"ARRAY",     sdaiARRAY},
    {"BAG",       sdaiBAG},
    {"AGGREGATE", sdaiLIST},
};
// clang-format on

struct Block {
    std::string_view start, end;
};
constexpr Block kSkippedBlocks[] = {
    {"FUNCTION", "END_FUNCTION"},
    {"RULE", "END_RULE"},
    {"PROCEDURE", "END_PROCEDURE"},
    {"CONSTANT", "END_CONSTANT"},
    {"SUBTYPE_CONSTRAINT", "END_SUBTYPE_CONSTRAINT"},
};

class Parser {
public:
    Parser(std::string_view express, ExpressReport& report) : report_(report), lexer_(express, report) {}

    ExpressDeclarations parse() {
        while (!atEnd() && !take("SCHEMA"sv)) lexer_.take();
        if (atEnd()) return {};
        result_.schema = takeName();
        skipPast(';');
        while (!atEnd() && !current().isWord("END_SCHEMA"sv)) parseDeclaration();
        failed_ = false;
        expect(take("END_SCHEMA"sv), "END_SCHEMA"sv);
        return std::move(result_);
    }

private:
    // --- tokens ---
    const Token& current() const { return lexer_.current(); }
    bool atEnd() const { return current().kind == Token::Kind::End; }

    bool take(std::string_view keyword) {
        if (!current().isWord(keyword)) return false;
        lexer_.take();
        return true;
    }
    bool take(char symbol) {
        if (!current().isSymbol(symbol)) return false;
        lexer_.take();
        return true;
    }

    // Only reports the first error in a declaration: the others usually follow from it.
    void expect(bool found, std::string_view expected) {
        if (found || failed_) return;
        failed_ = true;
        std::string message("expected ");
        message.append(expected).append(" before ").append(atEnd() ? "the end"sv : current().text);
        report_.error(current().text, message);
    }
    std::string_view takeName() {
        if (current().kind == Token::Kind::Word) return lexer_.take().text;
        expect(false, "a name");
        return current().text.substr(0, 0);    // an empty name that marks the position
    }

    void skipPast(char symbol) {
        while (!atEnd() && !take(symbol)) lexer_.take();
    }
    // Skips the rest of a block whose first keyword was taken. Functions may be nested.
    void skipBlock(std::string_view start, std::string_view end) {
        for (int depth = 1; depth > 0;) {
            if (atEnd()) return expect(false, end);
            const Token token = lexer_.take();
            depth += token.isWord(start) - token.isWord(end);
        }
        take(';');
    }

    // Parses "(a, b, c)".
    IndexRange parseNames() {
        IndexRange names{static_cast<std::uint32_t>(result_.names.size()), 0};
        expect(take('('), "'('"sv);
        while (!failed_ && !take(')')) {
            const std::string_view name = takeName();
            if (failed_) break;
            result_.names.push_back(name);
            ++names.count;
            if (!take(',')) expect(current().isSymbol(')'), "',' or ')'"sv);
        }
        return names;
    }

    // --- declarations ---
    void parseDeclaration() {
        failed_ = false;
        if (take("TYPE"sv)) return parseType();
        if (take("ENTITY"sv)) return parseEntity();
        for (const auto& [start, end] : kSkippedBlocks) {
            if (take(start)) return skipBlock(start, end);
        }
        if (current().isWord("USE"sv) || current().isWord("REFERENCE"sv)) {
            report_.warning(current().text, "declarations in other schemas are ignored");
        } else {
            expect(false, "a declaration"sv);
        }
        skipPast(';');
    }

    void parseType() {
        const std::string_view name = takeName();
        expect(take('='), "'='"sv);
        const std::uint32_t expressionIndex = parseUnderlyingType();
        expect(take(';'), "';'"sv);
        if (!failed_) result_.types.push_back({name, expressionIndex});
        skipBlock("TYPE"sv, "END_TYPE"sv);
    }

    void parseEntity() {
        EntityDeclaration entity{.name = takeName()};
        parseInheritance(entity);
        entity.attributes.first = static_cast<std::uint32_t>(result_.attributes.size());

        auto section = AttributeDeclaration::Kind::Explicit;
        while (!failed_ && !atEnd() && !current().isWord("END_ENTITY"sv)) {
            if (take("DERIVE"sv)) section = AttributeDeclaration::Kind::Derived;
            if (take("INVERSE"sv)) section = AttributeDeclaration::Kind::Inverse;
            if (current().isWord("UNIQUE"sv) || current().isWord("WHERE"sv)) break;
            parseAttributes(section);
        }
        entity.attributes.count = static_cast<std::uint32_t>(result_.attributes.size()) - entity.attributes.first;
        // Keep an entity that has an error, or references to it would be reported, too.
        if (!entity.name.empty()) result_.entities.push_back(entity);
        skipBlock("ENTITY"sv, "END_ENTITY"sv);
    }

    // Parses "ABSTRACT SUPERTYPE OF (ONEOF (a, b ANDOR c)) SUBTYPE OF (d, e);".
    void parseInheritance(EntityDeclaration& entity) {
        while (!failed_ && !take(';')) {
            if (take("ABSTRACT"sv)) {
                entity.abstract = true;
            } else if (take("SUBTYPE"sv)) {
                expect(take("OF"sv), "OF"sv);
                entity.supertypes = parseNames();
            } else if (take("SUPERTYPE"sv)) {
                if (take("OF"sv)) skipParentheses();
            } else {
                expect(false, "SUBTYPE OF or ';'"sv);
            }
        }
    }

    void skipParentheses() {
        expect(current().isSymbol('('), "'('"sv);
        int depth = 0;
        do {
            const Token token = lexer_.take();
            depth += token.isSymbol('(') - token.isSymbol(')');
        } while (depth > 0 && !atEnd());
    }

    // Parses "a, SELF\b.c : OPTIONAL LIST [1:?] OF d;".
    void parseAttributes(AttributeDeclaration::Kind section) {
        const std::size_t first = result_.attributes.size();
        do {
            result_.attributes.push_back(parseAttributeName(section));
        } while (take(','));
        expect(take(':'), "':'"sv);

        const bool optional = take("OPTIONAL"sv);
        const std::uint32_t expressionIndex = parseTypeExpression();
        std::string_view invertedAttribute;
        if (section == AttributeDeclaration::Kind::Inverse) {
            expect(take("FOR"sv), "FOR"sv);
            invertedAttribute = takeName();
            if (take('.')) invertedAttribute = takeName();
        }
        if (section != AttributeDeclaration::Kind::Derived) expect(current().isSymbol(';'), "';'"sv);
        for (std::size_t i = first; i < result_.attributes.size(); ++i) {
            result_.attributes[i].optional = optional;
            result_.attributes[i].expressionIndex = expressionIndex;
            result_.attributes[i].invertedAttribute = invertedAttribute;
        }
        if (failed_) {
            result_.attributes.resize(first);
        } else {
            skipPast(';');
        }
    }

    AttributeDeclaration parseAttributeName(AttributeDeclaration::Kind section) {
        AttributeDeclaration attribute{.kind = section, .name = takeName()};
        if (sameName(attribute.name, "SELF"sv) && take('\\')) {
            attribute.redeclaredFrom = takeName();
            expect(take('.'), "'.'"sv);
            attribute.name = takeName();
            if (take("RENAMED"sv)) attribute.newName = takeName();
        }
        return attribute;
    }

    // --- types ---
    // Parses the type after "TYPE a =". Unlike that of an attribute, it can be an enumeration or a select.
    std::uint32_t parseUnderlyingType() {
        TypeExpression type;
        take("EXTENSIBLE"sv);
        if (take("ENUMERATION"sv)) {
            type.kind = TypeExpression::Kind::Enumeration;
            take("OF"sv);
        } else if (take("SELECT"sv)) {
            type.kind = TypeExpression::Kind::Select;
        } else {
            return parseTypeExpression();
        }
        type.names = parseNames();
        return add(type);
    }

    std::uint32_t parseTypeExpression(int depth = 0) {
        TypeExpression type;
        const std::string_view word = takeName();
        if (const SimpleType* simple = findWord(kSimpleTypes, word)) {
            type.simpleKind = simple->kind;
            if (take('(')) type.maxLength = parseNumber(')');
            take("FIXED"sv);
        } else if (const AggregateType* aggregate = findWord(kAggregateTypes, word)) {
            type.kind = TypeExpression::Kind::Aggregate;
            type.aggregate = aggregate->kind;
            parseElement(type, depth);
        } else {
            type.kind = TypeExpression::Kind::Named;
            type.name = word;
        }
        return add(type);
    }
    std::uint32_t add(const TypeExpression& type) {
        result_.expressions.push_back(type);
        return static_cast<std::uint32_t>(result_.expressions.size() - 1);
    }

    // Parses the bounds and the element type of an aggregate, such as "[1:?] OF UNIQUE IfcLabel".
    void parseElement(TypeExpression& aggregate, int depth) {
        if (take('[')) {
            aggregate.lowerBound = std::max(0, parseNumber(':'));
            aggregate.upperBound = parseNumber(']');
        }
        expect(take("OF"sv), "OF"sv);
        take("OPTIONAL"sv);
        aggregate.unique = take("UNIQUE"sv);
        if (depth == kMaxAggregateDepth) expect(false, "a simpler type"sv);
        if (!failed_) aggregate.element = parseTypeExpression(depth + 1);
    }

    // Reads a number and the symbol after it. Returns -1 for "?" and for expressions, which aren't evaluated.
    std::int32_t parseNumber(char terminator) {
        std::int32_t number = -1;
        if (current().kind == Token::Kind::Number) {
            const std::string_view digits = lexer_.take().text;
            std::from_chars(digits.data(), digits.data() + digits.size(), number);
            if (take(terminator)) return number;
        }
        for (int depth = 0; !atEnd() && (depth > 0 || !current().isSymbol(terminator));) {
            const Token token = lexer_.take();
            depth += token.isSymbol('(') + token.isSymbol('[') - token.isSymbol(')') - token.isSymbol(']');
        }
        expect(take(terminator), "the end of the bounds"sv);
        return -1;
    }

    template <class Row, std::size_t count>
    static const Row* findWord(const Row (&rows)[count], std::string_view word) {
        for (const Row& row : rows) {
            if (sameName(word, row.word)) return &row;
        }
        return nullptr;
    }

    ExpressReport& report_;
    ExpressLexer lexer_;
    ExpressDeclarations result_;
    bool failed_ = false;
};

}    // namespace

ExpressDeclarations parseExpress(std::string_view express, ExpressReport& report) {
    return Parser(express, report).parse();
}

}    // namespace sdai
