#include "sdai/step/StepHeader.h"

#include "sdai/schema/NameTable.h"
#include "sdai/step/StepParser.h"

namespace sdai {
namespace {

// Longer headers are refused.
constexpr std::size_t kLongestHeader = std::size_t{16} << 20;
constexpr std::uint64_t kMaxFaults = 100;

class HeaderReader {
public:
    HeaderReader(const SourceFile& file, StepHeader& header)
        : buffer_(file), header_(header), parser_(*headerSchema(), buffer_, header.model->arena(), header.findings) {}

    bool read() {
        buffer_.load(0, 1 << 16);
        const std::string_view text(buffer_.begin(), buffer_.end());
        goTo(text.starts_with("\xEF\xBB\xBF") ? 3 : 0);
        if (!sameName(lexer_.takeKeyword(), "ISO-10303-21") || !lexer_.take(';')) return false;
        while (header_.dataBegin == 0) {
            const std::uint64_t statementBegin = buffer_.offsetOf(lexer_.cursor());
            if (readStatement()) continue;
            if (lexer_.isNearEnd() && buffer_.extend(kLongestHeader)) goTo(statementBegin);
            else if (!recover(statementBegin)) return false;
        }
        return true;
    }

private:
    void goTo(std::uint64_t offset) { lexer_ = StepLexer(buffer_.at(offset), buffer_.end()); }

    bool readStatement() {
        const std::uint64_t begin = buffer_.offsetOf(lexer_.cursor());
        const std::string_view keyword = lexer_.takeKeyword();
        if (headerSchema()->findEntity(keyword) == kNone) {
            const bool isData = sameName(keyword, "DATA");
            if (!skipStatement()) return false;
            if (isData) header_.dataBegin = buffer_.offsetOf(lexer_.cursor());
            return true;
        }
        goTo(begin);
        Instance instance;
        const StepParser::Result result = parser_.parseEntity(lexer_, instance);
        if (result == StepParser::Result::Instance) addToModel(instance);
        return result != StepParser::Result::Unreadable;
    }

    // Skips the rest of a statement that isn't an entity of the header: HEADER, ENDSEC, DATA, or one that a later
    // edition of the standard has added.
    bool skipStatement() {
        std::string_view text;
        bool needsNoDecoding;
        for (char c; (c = lexer_.next()) != ';';) {
            if (c == 0 || (c == '\'' ? !lexer_.takeText(text, needsNoDecoding) : !lexer_.take(c))) return false;
        }
        return lexer_.take(';');
    }

    // Skips a damaged statement and continues with the next known one, after any semicolon or line break. The end of
    // the damaged one can't be found reliably: an author called O'Brien may have added a quote, and the semicolon may
    // be missing.
    bool recover(std::uint64_t statementBegin) {
        goTo(statementBegin);
        lexer_.next();    // skips blanks and comments
        statementBegin = buffer_.offsetOf(lexer_.cursor());
        header_.findings.add({.fault = FileFault::Unreadable, .offset = statementBegin});
        if (header_.findings.errors() > kMaxFaults) return false;
        const std::string_view text(buffer_.at(statementBegin), buffer_.end());
        for (std::size_t end = 0; (end = text.find_first_of(";\r\n", end)) != text.npos;) {
            const std::uint64_t next = statementBegin + ++end;
            goTo(next);
            const std::string_view keyword = lexer_.takeKeyword();
            const bool isRecord = headerSchema()->findEntity(keyword) != kNone && lexer_.next() == '(';
            const bool isSectionKeyword =
                (sameName(keyword, "ENDSEC") || sameName(keyword, "DATA")) && lexer_.next() == ';';
            goTo(next);
            if (isRecord || isSectionKeyword) return true;
        }
        return false;
    }

    void addToModel(const Instance& instance) {
        const std::uint32_t id = header_.model->create(instance.entity);
        const Entity& entity = headerSchema()->entities()[instance.entity];
        for (std::uint16_t i = 0; i < entity.attributes.size(); ++i) header_.model->set(id, i, instance.values[i]);
        if (sameName(entity.name, "file_schema")) header_.schema = schemaName(instance.values[0]);
    }

    // Returns the first name, without the object identifier that may follow: "IFC2X3 { 1 0 10303 … }".
    static std::string schemaName(Value identifiers) {
        if (identifiers.kind() != Value::Kind::Aggregate || identifiers.asAggregate()->count == 0) return {};
        const Value first = identifiers.asAggregate()->elements()[0];
        if (first.kind() != Value::Kind::Text) return {};
        const std::string_view name = first.asText();
        const std::size_t begin = std::min(name.find_first_not_of(' '), name.size());
        return std::string(name.substr(begin, name.find_first_of(" {", begin) - begin));
    }

    StepFileBuffer buffer_;
    StepLexer lexer_;
    StepHeader& header_;
    StepParser parser_;
};

}    // namespace

bool readStepHeader(const SourceFile& file, StepHeader& header) {
    header.model = std::make_unique<Model>("ifc_HeaderModel", headerSchema());
    return HeaderReader(file, header).read();
}

}    // namespace sdai
