// Reading schemas in EXPRESS, including some with mistakes.
#include <gmock/gmock.h>

#include "sdai/schema/Schema.h"

using namespace sdai;
using ::testing::ElementsAre;
using ::testing::HasSubstr;

namespace {

std::vector<std::string> names(const auto& items) {
    std::vector<std::string> result;
    for (const auto& item : items) result.push_back(item.name);
    return result;
}

const Attribute& attribute(const Schema& schema, std::string_view entity, std::string_view name) {
    const EntityIndex owner = schema.findEntity(entity);
    return schema.entities()[owner].attributes.at(schema.findAttribute(owner, name).explicitIndex);
}

}    // namespace

TEST(ExpressParser, SkipsFunctionsRulesAndExpressions) {
    constexpr std::string_view kGardenSchema = R"(
(* A remark (* within a remark; END_SCHEMA; *) and 'a quote *)
schema garden_schema '{a version id}'; -- ENTITY not_this;
REFERENCE FROM tool_schema (spade AS shovel);
CONSTANT
  most : INTEGER := 3;  word : STRING := 'END_CONSTANT; it''s (* no remark';
END_CONSTANT;

TYPE Height = REAL; WHERE positive : SELF > 0.; END_TYPE;
TYPE Name = STRING (80) FIXED; END_TYPE;
TYPE Colour = ENUMERATION OF (red, Dark_Green); END_TYPE;
TYPE Label = Name; END_TYPE;
TYPE Mark = SELECT (Label, Colour, Plant); END_TYPE;

ENTITY Thing ABSTRACT SUPERTYPE OF (ONEOF (Plant, Pot) ANDOR Sold);
  id, code : Label;
END_ENTITY;
ENTITY Sold SUBTYPE OF (Thing);
  price : (* in cents *) OPTIONAL INTEGER; -- WHERE
UNIQUE once : price;
END_ENTITY;
ENTITY Plant SUPERTYPE OF (Tree) SUBTYPE OF (Thing);
  grid   : ARRAY [-1:most + f(1:2)] OF OPTIONAL LIST OF UNIQUE Height;
DERIVE
  double : Height := 2. * SELF.code + SIZEOF(QUERY(t <* grid | t > 3));
  SELF\Thing.code : Label := 'END_ENTITY';
INVERSE
  pot    : SET [0:1] OF Pot FOR holds;
WHERE
  wr1 : 'GARDEN_SCHEMA.ENTITY' IN TYPEOF(SELF);
END_ENTITY;
ENTITY Pot SUBTYPE OF (Thing);
  holds : BAG [2:5] OF Plant;
END_ENTITY;
ENTITY Tree SUBTYPE OF (Plant, Sold);
  SELF\Sold.price RENAMED cost : INTEGER;
  marks : SET OF Mark;
END_ENTITY;

FUNCTION f (a : AGGREGATE OF GENERIC : x) : INTEGER;
  FUNCTION g (b : REAL) : REAL; RETURN (b); END_FUNCTION;
  LOCAL i : INTEGER := 0; END_LOCAL;
  REPEAT i := 1 TO 3; IF a[i] :=: ? THEN SKIP; END_IF; END_REPEAT;
  RETURN (i);
END_FUNCTION;
RULE tall FOR (Tree); WHERE wr1 : SIZEOF(Tree) <= 3; END_RULE;
PROCEDURE p (VAR a : REAL); END_PROCEDURE;
END_SCHEMA; -- garden_schema)";

    SchemaDiagnostics diagnostics;
    const auto schema = parseSchema(kGardenSchema, diagnostics);
    EXPECT_EQ(diagnostics.errors, 0);
    EXPECT_EQ(diagnostics.text, "line 4: warning: declarations in other schemas are ignored\n");
    ASSERT_TRUE(schema);
    EXPECT_EQ(schema->name(), "garden_schema");
    EXPECT_THAT(names(schema->types()), ElementsAre("Height", "Name", "Colour", "Label", "Mark"));
    EXPECT_THAT(schema->types()[2].literals, ElementsAre("RED", "DARK_GREEN"));
    EXPECT_THAT(names(schema->entities()), ElementsAre("Thing", "Sold", "Plant", "Pot", "Tree"));

    // Both supertypes have the same supertype. Its attributes appear once, and first.
    const Entity& tree = schema->entities()[4];
    EXPECT_THAT(names(tree.attributes), ElementsAre("id", "code", "grid", "cost", "marks"));
    EXPECT_THAT(names(tree.inverses), ElementsAre("pot"));
    EXPECT_TRUE(attribute(*schema, "Tree", "code").derived);
    EXPECT_FALSE(attribute(*schema, "Sold", "code").derived);
    EXPECT_TRUE(attribute(*schema, "Sold", "price").optional);
    EXPECT_FALSE(attribute(*schema, "Tree", "cost").optional);
    EXPECT_TRUE(schema->entities()[0].abstract);
    EXPECT_FALSE(schema->entities()[2].abstract);
    EXPECT_TRUE(schema->isKindOf(4, 1) && schema->isKindOf(4, 2) && schema->isKindOf(4, 0));

    const Domain& grid = schema->domain(attribute(*schema, "Plant", "grid").domain);
    EXPECT_EQ(grid.aggregate, sdaiARRAY);
    EXPECT_EQ(schema->domain(grid.element).aggregate, sdaiLIST);
    EXPECT_EQ(schema->domain(schema->domain(grid.element).element).kind, Domain::Kind::Real);
    const Domain& holds = schema->domain(attribute(*schema, "Pot", "holds").domain);
    EXPECT_EQ(holds.lowerBound, 2);
    EXPECT_EQ(holds.upperBound, 5);
    EXPECT_TRUE(schema->accepts(holds.element, schema->findEntity("Tree")));
    EXPECT_EQ(schema->domain(attribute(*schema, "Thing", "id").domain).maxLength, 80);
}

TEST(ExpressParser, ReportsErrorsWithTheirLines) {
    struct Case {
        const char* name;
        const char* express;
        const char* message;
    };
    const Case cases[] = {
        {"nothing", "", "line 1: error: no SCHEMA"},
        {"another kind of file", "ISO-10303-21;\nHEADER;", "no SCHEMA"},
        {"ends too soon", "SCHEMA a;\nENTITY b;\n c : REAL;", "line 3: error: expected END_ENTITY before the end"},
        {"ends in a name", "SCHEMA a; TYPE b", "expected '='"},
        {"endless remark", "SCHEMA a;\n(* (* *) END_SCHEMA;", "line 2: error: this remark never ends"},
        {"endless string", "SCHEMA a;\nCONSTANT b : STRING := 'c;\nEND_CONSTANT;\nEND_SCHEMA;",
         "line 2: error: this string never ends"},
        {"stray word", "SCHEMA a;\n\nwhatever;\nEND_SCHEMA;", "line 3: error: expected a declaration"},
        {"unknown type", "SCHEMA a; ENTITY b;\n c : d; END_ENTITY; END_SCHEMA;",
         "line 2: error: no such type or entity: d"},
        {"unknown supertype", "SCHEMA a; ENTITY b SUBTYPE OF (c); END_ENTITY; END_SCHEMA;", "no such supertype: c"},
        {"unknown member", "SCHEMA a; TYPE b = SELECT (c); END_TYPE; END_SCHEMA;", "no such type or entity: c"},
        {"missing supertype", "SCHEMA a; ENTITY b SUBTYPE OF (,c); END_ENTITY; END_SCHEMA;",
         "expected a name before ,"},
        {"own supertype",
         "SCHEMA a; ENTITY b SUBTYPE OF (c); END_ENTITY; ENTITY c SUBTYPE OF (b); END_ENTITY; END_SCHEMA;",
         "inherits from the entity itself"},
        {"made of itself", "SCHEMA a; TYPE b = c; END_TYPE; TYPE c = LIST OF b; END_TYPE; END_SCHEMA;",
         "this type refers to itself"},
        {"select in an entity", "SCHEMA a; ENTITY b; c : SELECT (b); END_ENTITY; END_SCHEMA;", "expected ';'"},
        {"declared twice", "SCHEMA a; TYPE b = REAL; END_TYPE; ENTITY B; END_ENTITY; END_SCHEMA;", "declared twice: B"},
        {"inverse of nothing", "SCHEMA a; ENTITY b; INVERSE c : SET OF b FOR d; END_ENTITY; END_SCHEMA;",
         "no such attribute to be inverted: d"},
        {"inverse of a number", "SCHEMA a; ENTITY b; INVERSE c : REAL FOR d; END_ENTITY; END_SCHEMA;",
         "this inverse names no entity"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        SchemaDiagnostics diagnostics;
        EXPECT_FALSE(parseSchema(c.express, diagnostics));
        EXPECT_GT(diagnostics.errors, 0);
        EXPECT_THAT(diagnostics.text, HasSubstr(c.message));
    }
}

// One supertype renames the attribute, and the other derives it under its old name, which no longer exists.
TEST(ExpressParser, AcceptsAnAttributeThatTwoSupertypesChange) {
    SchemaDiagnostics diagnostics;
    const auto schema = parseSchema(R"(SCHEMA a;
ENTITY b; c : REAL; END_ENTITY;
ENTITY d SUBTYPE OF (b); SELF\b.c RENAMED e : REAL; END_ENTITY;
ENTITY f SUBTYPE OF (b); DERIVE SELF\b.c : REAL := 1.; END_ENTITY;
ENTITY g SUBTYPE OF (d, f); END_ENTITY;
END_SCHEMA;)",
                                    diagnostics);
    ASSERT_TRUE(schema) << diagnostics.text;
    EXPECT_THAT(names(schema->entities()[3].attributes), ElementsAre("e"));
}

TEST(ExpressParser, RefusesSchemasThatNeedTooMuchTimeOrMemory) {
    const auto makeSchema = [](int declarationCount, auto&& makeDeclaration) {
        std::string text = "SCHEMA a;\n";
        for (int i = 0; i < declarationCount; ++i) text += makeDeclaration(std::to_string(i), std::to_string(i + 1));
        return text + "END_SCHEMA;";
    };
    const auto nestedLists = [](int depth) {
        std::string type;
        for (int i = 0; i < depth; ++i) type += "LIST OF ";
        return type + "REAL";
    };
    struct Case {
        const char* name;
        std::string express;
    };
    const Case cases[] = {
        {"deep lists", "SCHEMA a; TYPE b = " + nestedLists(1'000'000) + "; END_TYPE; END_SCHEMA;"},
        {"long chain of types",
         makeSchema(7000, [](auto a, auto b) { return "TYPE t" + a + " = t" + b + "; END_TYPE;\n"; })},
        {"long chain of supertypes",
         makeSchema(7000, [](auto a, auto b) { return "ENTITY e" + a + " SUBTYPE OF (e" + b + "); END_ENTITY;\n"; })},
        {"much to inherit", makeSchema(7000,
                                       [](auto a, auto b) {
                                           return "ENTITY e" + b + (a == "0" ? "" : " SUBTYPE OF (e" + a + ")") +
                                                  "; a, b, c, d : REAL; END_ENTITY;\n";
                                       })},
        {"selects of selects", makeSchema(7000,
                                          [](auto a, auto b) {
                                              return "TYPE t" + a + " = SELECT (t" + b +
                                                     ", t0, t1, t2, t3, t4, t5); END_TYPE;\n";
                                          })},
        {"too many types", makeSchema(100'000, [](auto a, auto) { return "TYPE t" + a + " = REAL; END_TYPE;\n"; })},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        SchemaDiagnostics diagnostics;
        EXPECT_FALSE(parseSchema(c.express, diagnostics));
        EXPECT_GT(diagnostics.errors, 0);
        EXPECT_LT(diagnostics.text.size(), 10'000u);
    }
}
