/*
 * Compares the hand-written tables kIFCOwnAttributes and kIFCKinds with the schema read from an
 * EXPRESS file. The first test goes from the table to the schema and checks that each listed
 * attribute exists with the same type and optionality. The second goes the other way and looks for
 * mandatory attributes of elements that neither table covers. The fixture loads the schema anew
 * for each test.
 */
#include "IFCOwnAttributes.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "IFCKinds.h"
#include "sdai/schema/Schema.h"
#include "tests/SourceTree.h"

namespace {

class OwnAttributes : public ::testing::Test {
protected:
    // Returns null if the schema does not know the attribute. Otherwise the pointer leads into the
    // schema, so it is valid no longer than the fixture.
    const sdai::Attribute* findAttribute(IFCEntityType type, const char* name) const {
        const sdai::EntityIndex entity = schema->findEntity(getIFCEntityName(type));
        const sdai::FoundAttribute found = schema->findAttribute(entity, name);
        return found ? &schema->entities()[entity].attributes.at(found.explicitIndex) : nullptr;
    }

    // Has to be declared before the schema, because members are initialised in the order of their
    // declaration and loadSchema gets a reference to it.
    sdai::SchemaDiagnostics diagnostics;
    const std::shared_ptr<const sdai::Schema> schema =
        sdai::loadSchema(inSourceTree("EDM/IFC2X3_TC1.exp"), diagnostics);
};

TEST_F(OwnAttributes, HaveTheTypesOfTheSchema) {
    for (const IFCOwnAttribute& row : kIFCOwnAttributes) {
        SCOPED_TRACE(std::string(getIFCEntityName(row.type)) + "." + row.name);
        const sdai::Attribute* const attribute = findAttribute(row.type, row.name);
        ASSERT_TRUE(attribute);
        EXPECT_EQ(attribute->optional, !row.isMandatory);
        const sdai::Domain& domain = schema->domain(attribute->domain);
        // A domain that refers to no named type is expected to be listed as IfcInteger.
        EXPECT_EQ(domain.type == sdai::kNone ? "IfcInteger" : schema->types()[domain.type].name, row.valueType);
    }
}

// If a mandatory attribute were missing from both IFCOwnAttributes.h and IFCKinds.h, exports would write invalid
// elements.
TEST_F(OwnAttributes, IncludeAllMandatoryOnesOfElements) {
    const sdai::EntityIndex element = schema->findEntity("IfcElement");
    for (const sdai::EntityIndex subtype : schema->entities()[element].subtypes) {
        const sdai::Entity& entity = schema->entities()[subtype];
        for (const sdai::Attribute& attribute : entity.attributes) {
            // Skips what the subtype inherits from above IfcElement. Attributes that come from
            // IfcElement's own branch remain.
            if (attribute.optional || !schema->isKindOf(attribute.declaredBy, element)) continue;
            const auto isAttribute = [&](IFCEntityType type, const char* name) {
                // A row for a supertype also covers its subtypes, so the tables need not repeat an
                // attribute for each of them.
                return name == attribute.name && schema->isKindOf(subtype, schema->findEntity(getIFCEntityName(type)));
            };
            // A row of kIFCKinds counts only if it has a value in otherwise.
            EXPECT_TRUE(
                std::ranges::any_of(kIFCOwnAttributes,
                                    [&](const auto& row) { return isAttribute(row.type, row.name); }) ||
                std::ranges::any_of(
                    kIFCKinds, [&](const auto& row) { return row.otherwise && isAttribute(row.type, row.attribute); }))
                << entity.name << "." << attribute.name;
        }
    }
}

}    // namespace
