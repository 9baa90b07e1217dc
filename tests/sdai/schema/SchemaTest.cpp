#include "sdai/schema/Schema.h"
#include "tests/SourceTree.h"

#include <gmock/gmock.h>

#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <fstream>

using namespace sdai;
using ::testing::ElementsAre;

namespace {

std::shared_ptr<const Schema> load(const std::string& name) {
    SchemaDiagnostics diagnostics;
    auto schema = loadSchema(inSourceTree("EDM/") + name + ".exp", diagnostics);
    EXPECT_EQ(diagnostics.text, "");
    return schema;
}

// Returns text such as "Dimensions* UnitType Prefix? Name". A star means derived, a question mark optional.
std::string listAttributes(const Schema& schema, std::string_view entity) {
    std::string names;
    for (const Attribute& attribute : schema.entities()[schema.findEntity(entity)].attributes) {
        names += (names.empty() ? "" : " ") + attribute.name;
        names += attribute.derived ? "*" : attribute.optional ? "?" : "";
    }
    return names;
}

}    // namespace

TEST(Schema, HasAsManyDeclarationsAsTheStandard) {
    struct Case {
        const char* file;
        const char* name;
        std::size_t entities, types, attributes, inverses;
    };
    const Case cases[] = {
        {"IFC2X3_TC1", "IFC2X3", 653, 117 + 164 + 46, 1320, 115},
        {"IFC2X2_ADD1", "IFC2X2_FINAL", 624, 110 + 160 + 42, 1268, 92},
        {"IFC2X_PROXY", "IFC2X_FINAL", 370, 89 + 116 + 23, 965, 68},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.file);
        const auto schema = load(c.file);
        ASSERT_TRUE(schema);
        EXPECT_EQ(schema->name(), c.name);
        EXPECT_EQ(schema->entities().size(), c.entities);
        EXPECT_EQ(schema->types().size(), c.types);
        std::size_t attributes = 0, inverses = 0;
        for (std::size_t i = 0; i < schema->entities().size(); ++i) {
            const auto isDeclaredHere = [&](const auto& attribute) { return attribute.declaredBy == i; };
            attributes += std::ranges::count_if(schema->entities()[i].attributes, isDeclaredHere);
            inverses += std::ranges::count_if(schema->entities()[i].inverses, isDeclaredHere);
        }
        EXPECT_EQ(attributes, c.attributes);
        EXPECT_EQ(inverses, c.inverses);
    }
}

TEST(Schema, OrdersAttributesAsStepRecordsDo) {
    struct Case {
        const char* file;
        const char* entity;
        const char* attributes;
    };
    const Case cases[] = {
        {"IFC2X3_TC1", "IfcWall",
         "GlobalId OwnerHistory Name? Description? ObjectType? ObjectPlacement? Representation? Tag?"},
        {"IFC2X3_TC1", "IfcDoor",
         "GlobalId OwnerHistory Name? Description? ObjectType? ObjectPlacement? Representation? Tag? OverallHeight? "
         "OverallWidth?"},
        {"IFC2X3_TC1", "IfcSIUnit", "Dimensions* UnitType Prefix? Name"},
        {"IFC2X_PROXY", "IfcSIUnit", "Dimensions* UnitType Prefix? Name"},
        {"IFC2X3_TC1", "IfcNamedUnit", "Dimensions UnitType"},
        {"IFC2X3_TC1", "IfcGeometricRepresentationSubContext",
         "ContextIdentifier? ContextType? CoordinateSpaceDimension* Precision* WorldCoordinateSystem* TrueNorth* "
         "ParentContext TargetScale? TargetView UserDefinedTargetView?"},
        {"IFC2X3_TC1", "IfcOrientedEdge", "EdgeStart* EdgeEnd* EdgeElement Orientation"},
        {"IFC2X3_TC1", "IfcExtrudedAreaSolid", "SweptArea Position ExtrudedDirection Depth"},
        {"IFC2X3_TC1", "IfcCartesianPoint", "Coordinates"},
        {"IFC2X2_ADD1", "IfcMember",
         "GlobalId OwnerHistory Name? Description? ObjectType? ObjectPlacement? Representation? Tag?"},
        {"IFC2X2_ADD1", "IfcRelVoidsElement",
         "GlobalId OwnerHistory Name? Description? RelatingBuildingElement RelatedOpeningElement"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(std::string(c.file) + " " + c.entity);
        EXPECT_EQ(listAttributes(*load(c.file), c.entity), c.attributes);
    }
}

TEST(Schema, FindsNamesIgnoringCase) {
    const auto schema = load("IFC2X3_TC1");
    for (std::size_t i = 0; i < schema->entities().size(); ++i) {
        const Entity& entity = schema->entities()[i];
        EXPECT_EQ(schema->findEntity(entity.name), i);
        EXPECT_EQ(schema->findEntity(entity.upperName), i);
        for (std::size_t a = 0; a < entity.attributes.size(); ++a) {
            EXPECT_EQ(schema->findAttribute(static_cast<EntityIndex>(i), entity.attributes[a].name).explicitIndex, a);
        }
        for (std::size_t a = 0; a < entity.inverses.size(); ++a) {
            EXPECT_EQ(schema->findAttribute(static_cast<EntityIndex>(i), entity.inverses[a].name).inverseIndex, a);
        }
    }
    const EntityIndex wall = schema->findEntity("iFcWaLl");
    ASSERT_NE(wall, kNone);
    EXPECT_EQ(schema->findAttribute(wall, "TAG").explicitIndex, 7);
    EXPECT_EQ(schema->types()[schema->findType("ifclengthmeasure")].name, "IfcLengthMeasure");

    for (std::string_view absent : {"", "Ifc", "IfcWal", "IfcWalls", "IfcWall ", "IfcLabel", "IfcWal\xCC", "ifcwal,"}) {
        SCOPED_TRACE(absent);
        EXPECT_EQ(schema->findEntity(absent), kNone);
        EXPECT_FALSE(schema->findAttribute(wall, absent));
    }
    EXPECT_EQ(schema->findType("IfcWall"), kNone);
}

TEST(Schema, MatchesLiteralsInDifferentSpellings) {
    const auto schema = load("IFC2X3_TC1");
    struct Case {
        const char* type;
        const char* literal;
        const char* expected;
    };
    const Case cases[] = {
        {"IfcUnitEnum", "ABSORBEDDOSEUNIT", "ABSORBEDDOSEUNIT"},
        {"IfcUnitEnum", "AbsorbedDoseUNIT", "ABSORBEDDOSEUNIT"},
        {"IfcWindowStyleOperationEnum", "SinglePanel", "SINGLE_PANEL"},
        {"IfcFootingTypeEnum", "Pad footing", "PAD_FOOTING"},
        {"IfcFootingTypeEnum", "Footing_Beam", "FOOTING_BEAM"},
        {"IfcFootingTypeEnum", "FOOTINGBEAM", "FOOTING_BEAM"},
        {"IfcUnitEnum", "LENGTH", nullptr},
        {"IfcUnitEnum", "", nullptr},
        {"IfcLabel", "LENGTHUNIT", nullptr},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.literal);
        const TypeIndex type = schema->findType(c.type);
        const int found = schema->findLiteral(type, c.literal);
        if (c.expected) {
            ASSERT_GE(found, 0);
            EXPECT_EQ(schema->types()[type].literals[found], c.expected);
        } else {
            EXPECT_EQ(found, -1);
        }
    }
}

TEST(Schema, AcceptsOnlyEntitiesAndTypesThatFit) {
    const auto schema = load("IFC2X3_TC1");
    const auto entity = [&](std::string_view name) { return schema->findEntity(name); };
    EXPECT_TRUE(schema->isKindOf(entity("IfcWallStandardCase"), entity("IfcProduct")));
    EXPECT_TRUE(schema->isKindOf(entity("IfcWall"), entity("IfcWall")));
    EXPECT_FALSE(schema->isKindOf(entity("IfcWall"), entity("IfcWallStandardCase")));

    struct Case {
        const char* owner;
        const char* attribute;
        const char* value;
        bool accepted;
    };
    const Case cases[] = {
        {"IfcLocalPlacement", "RelativePlacement", "IfcAxis2Placement3D", true},
        {"IfcLocalPlacement", "RelativePlacement", "IfcAxis1Placement", false},
        {"IfcLocalPlacement", "PlacementRelTo", "IfcGridPlacement", true},
        {"IfcRelAssociatesMaterial", "RelatingMaterial", "IfcMaterialLayerSetUsage", true},
        {"IfcFillAreaStyle", "FillStyles", "IfcColourRgb", false},    // FillStyles is a set
        {"IfcWall", "Name", "IfcWall", false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(std::string(c.owner) + "." + c.attribute + " = " + c.value);
        const EntityIndex owner = entity(c.owner);
        const Attribute& attribute =
            schema->entities()[owner].attributes[schema->findAttribute(owner, c.attribute).explicitIndex];
        EXPECT_EQ(schema->accepts(attribute.domain, entity(c.value)), c.accepted);
    }
    // IfcFillStyleSelect contains another select, IfcColour.
    const Domain& styles = schema->domain(schema->entities()[entity("IfcFillAreaStyle")].attributes[1].domain);
    EXPECT_TRUE(schema->accepts(styles.element, entity("IfcColourRgb")));

    const TypeIndex value = schema->findType("IfcValue");
    EXPECT_TRUE(schema->acceptsType(value, schema->findType("IfcLengthMeasure")));
    EXPECT_TRUE(schema->acceptsType(value, schema->findType("IfcLabel")));
    EXPECT_FALSE(schema->acceptsType(value, schema->findType("IfcUnitEnum")));
    EXPECT_FALSE(schema->acceptsType(value, schema->findType("IfcSimpleValue")));
    EXPECT_EQ(schema->types()[schema->findType("IfcSizeSelect")].memberTypes.size(), 6u);
}

TEST(Schema, ResolvesDefinedTypes) {
    const auto schema = load("IFC2X3_TC1");
    const auto domain = [&](std::string_view type) {
        return schema->domain(schema->types()[schema->findType(type)].domain);
    };
    EXPECT_EQ(domain("IfcBoxAlignment").kind, Domain::Kind::String);
    EXPECT_EQ(domain("IfcPositiveLengthMeasure").kind, Domain::Kind::Real);
    EXPECT_EQ(domain("IfcPositiveLengthMeasure").type, schema->findType("IfcPositiveLengthMeasure"));
    EXPECT_EQ(domain("IfcGloballyUniqueId").maxLength, 22);
    const Domain angle = domain("IfcCompoundPlaneAngleMeasure");
    EXPECT_EQ(angle.kind, Domain::Kind::Aggregate);
    EXPECT_EQ(angle.aggregate, sdaiLIST);
    EXPECT_EQ(angle.lowerBound, 3);
    EXPECT_EQ(angle.upperBound, 4);
    EXPECT_EQ(schema->domain(angle.element).kind, Domain::Kind::Integer);
}

TEST(Schema, LinksInversesToTheAttributesTheyInvert) {
    const auto schema = load("IFC2X3_TC1");
    struct Case {
        const char* entity;
        const char* inverse;
        const char* referringEntity;
        const char* attribute;
    };
    const Case cases[] = {
        {"IfcLocalPlacement", "PlacesObject", "IfcProduct", "ObjectPlacement"},
        {"IfcWallStandardCase", "HasOpenings", "IfcRelVoidsElement", "RelatingBuildingElement"},
        {"IfcExtrudedAreaSolid", "StyledByItem", "IfcStyledItem", "Item"},
        {"IfcWall", "Decomposes", "IfcRelDecomposes", "RelatedObjects"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.inverse);
        const EntityIndex entity = schema->findEntity(c.entity);
        const FoundAttribute found = schema->findAttribute(entity, c.inverse);
        ASSERT_NE(found.inverseIndex, kNone);
        const InverseAttribute& inverse = schema->entities()[entity].inverses[found.inverseIndex];
        const Entity& referring = schema->entities()[inverse.referringEntity];
        EXPECT_EQ(referring.name, c.referringEntity);
        EXPECT_EQ(referring.attributes[inverse.invertedAttribute].name, c.attribute);
    }
}

TEST(Schema, ListsSubtypesAtEveryDepthOnce) {
    const auto schema = load("IFC2X3_TC1");
    std::vector<std::string> names;
    for (EntityIndex subtype : schema->entities()[schema->findEntity("IfcObjectPlacement")].subtypes) {
        names.push_back(schema->entities()[subtype].name);
    }
    EXPECT_THAT(names, ElementsAre("IfcGridPlacement", "IfcLocalPlacement"));

    std::vector<EntityIndex> products = schema->entities()[schema->findEntity("IfcProduct")].subtypes;
    EXPECT_TRUE(std::ranges::binary_search(products, schema->findEntity("IfcWallStandardCase")));
    EXPECT_EQ(std::ranges::adjacent_find(products), products.end());
}

TEST(Schema, DescribesTheHeaderOfAStepFile) {
    const auto schema = headerSchema();
    ASSERT_TRUE(schema);
    EXPECT_EQ(listAttributes(*schema, "FILE_DESCRIPTION"), "description implementation_level");
    EXPECT_EQ(listAttributes(*schema, "FILE_NAME"),
              "name time_stamp author organisation preprocessor_version originating_system authorisation");
    EXPECT_EQ(listAttributes(*schema, "FILE_SCHEMA"), "schema_identifiers");
}

TEST(Schema, IsReadAgainOnlyWhenItsFileChanged) {
    const auto file = std::filesystem::path(::testing::TempDir()) / ("schema-" + std::to_string(getpid()) + ".exp");
    SchemaDiagnostics diagnostics;
    // If `entity` is null, the file stays as it is.
    const auto loadWith = [&](const char* entity) {
        if (entity) std::ofstream(file) << "SCHEMA a; ENTITY " << entity << "; END_ENTITY; END_SCHEMA;";
        return loadSchema(file, diagnostics);
    };
    const auto first = loadWith("wall");
    ASSERT_TRUE(first);
    EXPECT_EQ(loadWith(nullptr), first);
    const auto second = loadWith("window");
    ASSERT_TRUE(second);
    EXPECT_NE(second->findEntity("window"), kNone);
    EXPECT_EQ(first->findEntity("window"), kNone) << "the first schema stays as it is for its users";

    std::filesystem::remove(file);
    EXPECT_FALSE(loadWith(nullptr));
    EXPECT_EQ(diagnostics.errors, 1);
}
