// Turns the records of a STEP file into instances of a schema's entities.
//
// Values are read as their attribute declares them: 5 becomes a real if the schema wants one. Those that don't fit are
// kept as they are, if possible, and reported. References remain numbers until all instances are known.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "sdai/files/FileFaults.h"
#include "sdai/files/ReadData.h"
#include "sdai/schema/Schema.h"
#include "sdai/step/StepLexer.h"
#include "sdai/step/StepFileBuffer.h"
#include "sdai/store/Arena.h"

namespace sdai {

class StepParser {
public:
    enum class Result {
        Instance,
        Skipped,       // well formed, but no instance of the schema
        Unreadable,    // the lexer has stopped in the faulty text, or just after it
    };

    // Values and texts are allocated in the arena. Lexers passed to the functions below must read the buffer's text.
    StepParser(const Schema& schema, const StepFileBuffer& buffer, Arena& arena, Findings& findings)
        : schema_(schema), buffer_(buffer), arena_(arena), findings_(findings) {}

    // Parses "#12=IFCWALL(…);".
    Result parseRecord(StepLexer& lexer, Instance& instance);

    // Parses "FILE_NAME(…);" in a header, or the part after "#12=" in a record.
    Result parseEntity(StepLexer& lexer, Instance& instance);

private:
    struct Part;

    EntityIndex findEntity(std::string_view keyword);
    Result parseSimple(StepLexer& lexer, Instance& instance);    // "IFCWALL(…)"
    // Parses "(IFCROOT(…)IFCOBJECT(…)IFCWALL())", with a part for each entity.
    Result parseComplex(StepLexer& lexer, Instance& instance);
    bool parsePart(StepLexer& lexer, std::vector<Part>& parts);
    bool combineParts(const std::vector<Part>& parts, Instance& instance);
    bool skipValues(StepLexer& lexer);

    // Parses "(…)" with the values of the entity's attributes, from index `firstAttribute` on.
    bool parseValues(StepLexer& lexer, const Entity& entity, std::size_t firstAttribute, Value* values);
    bool parseAttribute(StepLexer& lexer, const Entity& entity, std::size_t index, Value& value);

    // `expected` is null if any value is allowed.
    bool parseValue(StepLexer& lexer, const Domain* expected, Value& value);
    bool parseReference(StepLexer& lexer, Value& value);
    bool parseNumber(StepLexer& lexer, const Domain* expected, Value& value);
    bool parseText(StepLexer& lexer, const Domain* expected, Value& value);
    bool parseBinary(StepLexer& lexer, const Domain* expected, Value& value);
    bool parseLiteral(StepLexer& lexer, const Domain* expected, Value& value);
    bool parseTyped(StepLexer& lexer, const Domain* expected, Value& value);
    bool parseAggregate(StepLexer& lexer, const Domain* expected, Value& value);
    bool parseElements(StepLexer& lexer, const Domain* expected);

    void expect(bool fits, const Domain* expected, const char* position);
    void note(FileFault fault, const char* position);

    const Schema& schema_;
    const StepFileBuffer& buffer_;
    Arena& arena_;
    Findings& findings_;

    // The current record.
    Findings recordFindings_;    // only reported once the record is complete
    std::uint32_t number_ = 0;
    EntityIndex entity_ = kNone;
    std::uint16_t attribute_ = kNone;
    bool hasReferences_ = false;
    int depth_ = 0;
    std::vector<Value> elements_;    // of the aggregates that are being read
    std::string decoded_;

    // The latest entities, by the length and last letter of their keywords.
    struct KnownEntity {
        std::string_view keyword;    // owned by the schema
        EntityIndex entity = kNone;
    };
    std::array<KnownEntity, 64> latestEntities_;
};

}    // namespace sdai
