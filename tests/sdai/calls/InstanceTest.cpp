// Instances, references to them, and their deletion.
#include <random>

#include "sdai/store/Database.h"
#include "tests/sdai/calls/TestValues.h"
#include "tests/sdai/calls/TestDatabase.h"

namespace sdai {
namespace {

using testing::show;
using testing::showMembers;

// Each inverse attribute has a decoy: Storey.Others also refers to elements but must not count for
// IsIn, nor Filling.Filler for FilledBy. MadeOf holds its reference inside a select, and Places is
// an array with fixed positions, so deletion has to handle each form of reference.
constexpr const char* kHouseSchema = R"(SCHEMA House;
TYPE Length = REAL; END_TYPE;
TYPE Material = SELECT (Layer, Length); END_TYPE;
ENTITY Owner; END_ENTITY;
ENTITY Layer; END_ENTITY;
ENTITY Element ABSTRACT SUPERTYPE; History : Owner; MadeOf : OPTIONAL Material; Places : OPTIONAL ARRAY [1:3] OF Layer;
  INVERSE IsIn : SET [0:1] OF Storey FOR Elements; FilledBy : Filling FOR Hole; END_ENTITY;
ENTITY Wall SUBTYPE OF (Element); END_ENTITY;
ENTITY ThickWall SUBTYPE OF (Wall); END_ENTITY;
ENTITY Storey; Elements : SET OF Element; Others : LIST OF LIST OF Element; END_ENTITY;
ENTITY Filling; Hole : Element; Filler : OPTIONAL Element; END_ENTITY;
END_SCHEMA;)";

class Instances : public testing::TestDatabase {
protected:
    Instances() : TestDatabase(kHouseSchema) {}

    SdaiInstance make(const char* entity) const { return sdaiCreateInstanceBN(model, entity); }
    static void refer(SdaiInstance from, const char* attribute, SdaiInstance to) {
        sdaiPutAttrBN(from, attribute, sdaiINSTANCE, &to);
        EXPECT_EQ(sdaiErrorQuery(), sdaiOK);
    }
    // Members are added as a select record, whose kind says that value.id is the field in use.
    static void add(SdaiAggregate aggregate, SdaiInstance member) {
        tSdaiSelect record{.kind = sdaiINSTANCE};
        record.value.id = member;
        sdaiAdd(aggregate, sdaiSELECT, &record);
        EXPECT_EQ(sdaiErrorQuery(), sdaiOK);
    }
    // Returns the members of an inverse attribute, or the error code.
    static std::string showInverse(SdaiInstance instance, const char* attribute) {
        // An inverse attribute without referrers counts as unset and gives "[26]", not an empty
        // list. If there are some, the aggregate must present itself as an extent.
        SdaiAggregate referrers = 0;
        if (!sdaiGetAttrBN(instance, attribute, sdaiAGGR, &referrers))
            return "[" + std::to_string(sdaiErrorQuery()) + "]";
        EXPECT_EQ(edmiGetAggrType(referrers), sdaiEXTENT);
        return showMembers(referrers);
    }
    static std::string name(SdaiInstance id) { return "#" + std::to_string(id); }
};

TEST_F(Instances, HaveATypeAndItsSupertypes) {
    const SdaiInstance wall = make("ThickWall");
    struct Case {
        const char* entity;
        int isKindOf;
        int isInstanceOf;
        int code;
    };
    // Truth is 2 and falsehood 0. A ThickWall is a kind of Wall and of Element but an instance of
    // ThickWall only. For an unknown name the answer is also 0, so just the error code tells it
    // from a real no.
    const Case cases[] = {
        {"THICKWALL", 2, 2, sdaiOK}, {"Wall", 2, 0, sdaiOK},         {"Element", 2, 0, sdaiOK},
        {"Owner", 0, 0, sdaiOK},     {"Roof", 0, 0, sdaiNoSuchType}, {nullptr, 0, 0, sdaiNoSuchType},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(sdaiIsKindOfBN(wall, c.entity), c.isKindOf);
        EXPECT_EQ(sdaiErrorQuery(), c.code);
        EXPECT_EQ(sdaiIsInstanceOfBN(wall, c.entity), c.isInstanceOf);
        EXPECT_EQ(sdaiErrorQuery(), c.code);
    }
    // An abstract entity exists but can't be created, hence a code of its own instead of the one
    // for unknown names.
    EXPECT_EQ(make("Element"), 0u);
    EXPECT_EQ(sdaiErrorQuery(), kAbstractEntity);
    EXPECT_EQ(make("Roof"), 0u);
    EXPECT_EQ(sdaiErrorQuery(), sdaiNoSuchType);
    EXPECT_EQ(sdaiCreateInstanceBN(model + 1000, "Wall"), 0u);
    EXPECT_EQ(sdaiErrorQuery(), kNotOpen);
}

// Ids come from separate ranges: header instances lie above 0x80000000 and dictionary entries
// above those. Neither the header nor the second schema may therefore use up an id between the two
// walls.
TEST_F(Instances, HaveConsecutiveIdsWhateverElseIsCreated) {
    const SdaiInstance first = make("Wall");
    const SdaiModel header = makeModel("header", "header_section_schema");
    const SdaiInstance fileName = sdaiCreateInstanceBN(header, "file_name");
    define("SCHEMA Other; ENTITY A; END_ENTITY; END_SCHEMA;", "Other");
    EXPECT_EQ(make("Wall"), first + 1);
    EXPECT_GT(fileName, 0x80000000u);
    EXPECT_GT(edmiGetDefinedTypeBN("Trial", "Length"), fileName);
}

TEST_F(Instances, AreDeletedWithEveryReferenceToThem) {
    const SdaiInstance owner = make("Owner"), layer = make("Layer"), wall = make("Wall"), otherWall = make("Wall");
    const SdaiInstance storey = make("Storey"), filling = make("Filling");
    refer(wall, "History", owner);
    refer(wall, "MadeOf", layer);
    refer(otherWall, "History", owner);
    refer(filling, "Hole", wall);
    refer(filling, "Filler", otherWall);
    const SdaiAggregate elements = sdaiCreateAggrBN(storey, "Elements");
    // This handle is the inner list, so the deletion must also reach references that are nested
    // one level deep.
    const SdaiAggregate others = sdaiCreateNestedAggr(sdaiCreateAggrBN(storey, "Others"));
    for (SdaiInstance member : {wall, otherWall}) add(elements, member);
    // The wall is in this list twice, and both entries must go: of wall, otherWall, wall only
    // otherWall remains.
    for (SdaiInstance member : {wall, otherWall, wall}) add(others, member);
    const SdaiAggregate places = sdaiCreateAggrBN(otherWall, "Places");
    // Two of the three positions are filled. When the layer is deleted, these become unset, and
    // the array still shows three members, whereas sets and lists close the gap.
    for (int i = 0; i != 2; ++i) add(places, layer);

    EXPECT_EQ(edmiIsReferenced(wall), 1);
    EXPECT_EQ(edmiIsReferenced(storey), 0);
    edmiDeleteInstanceAndReferences(wall);
    EXPECT_EQ(sdaiErrorQuery(), sdaiOK);
    EXPECT_EQ(show(filling, "Hole"), "[26]");
    EXPECT_EQ(show(filling, "Filler"), name(otherWall));
    // The handles taken before the deletion stay valid and show the shortened aggregates.
    EXPECT_EQ(showMembers(elements), name(otherWall));
    EXPECT_EQ(showMembers(others), name(otherWall));
    EXPECT_EQ(edmiClassifyInstance(layer), sdaiOK) << "instances that it referred to stay";

    edmiDeleteInstanceAndReferences(layer);
    EXPECT_EQ(showMembers(places), "[26], [26], [26]") << "arrays keep their positions";
    edmiDeleteInstanceAndReferences(otherWall);
    EXPECT_EQ(show(storey, "Elements"), "aggregate of 0") << "an emptied aggregate stays";

    // The three ids stand for deleted, null and not yet given out. filling is the last instance
    // created, so filling + 1 is free.
    for (SdaiInstance missing : {wall, SdaiInstance{0}, filling + 1}) {
        edmiDeleteInstanceAndReferences(missing);
        EXPECT_EQ(sdaiErrorQuery(), sdaiNoSuchInstance);
        EXPECT_EQ(edmiClassifyInstance(missing), sdaiNoSuchInstance);
        EXPECT_EQ(edmiCheckForUserAccessibleInstance(missing), sdaiNoSuchInstance);
        EXPECT_EQ(sdaiErrorQuery(), sdaiNoSuchInstance);
        sdaiIsKindOfBN(missing, "Wall");
        EXPECT_EQ(sdaiErrorQuery(), sdaiNoSuchInstance);
    }
}

// Once an inverse attribute has been read, the index of references must be kept up to date.
TEST_F(Instances, InversesFollowEveryChange) {
    const SdaiInstance wall = make("Wall"), otherWall = make("Wall"), storey = make("Storey"),
                       filling = make("Filling");
    // This early read matters: it comes before any reference exists, so the steps below have to
    // update the index instead of finding everything in a fresh one.
    EXPECT_EQ(showInverse(wall, "IsIn"), "[26]");
    SdaiAggregate elements = sdaiCreateAggrBN(storey, "Elements");
    add(elements, wall);
    EXPECT_EQ(showInverse(wall, "IsIn"), name(storey));
    EXPECT_EQ(show(wall, "IsIn"), "[26]") << "inverse attributes can't be read as sdaiSELECT";

    refer(filling, "Filler", wall);
    SdaiInstance foundFilling = 0;
    EXPECT_FALSE(sdaiGetAttrBN(wall, "FilledBy", sdaiINSTANCE, &foundFilling)) << "Filler is another attribute";
    EXPECT_EQ(sdaiErrorQuery(), sdaiValueUnset);
    // The hole is first set to otherWall and then overwritten. The old reference has to leave the
    // index, or otherWall would still appear to be filled.
    refer(filling, "Hole", otherWall);
    refer(filling, "Hole", wall);
    EXPECT_TRUE(sdaiGetAttrBN(wall, "FilledBy", sdaiINSTANCE, &foundFilling));
    EXPECT_EQ(foundFilling, filling);
    EXPECT_FALSE(sdaiGetAttrBN(otherWall, "FilledBy", sdaiINSTANCE, &foundFilling));

    const SdaiInstance secondStorey = make("Storey");
    // IsIn is declared as SET [0:1], yet both storeys are returned: reading an inverse doesn't cut
    // the result to its bounds.
    add(sdaiCreateAggrBN(secondStorey, "Elements"), wall);
    EXPECT_EQ(showInverse(wall, "IsIn"), name(storey) + ", " + name(secondStorey));
    // Creating the aggregate again replaces the old one with an empty one, so the wall leaves the
    // first storey without being removed explicitly. The loop below adds to this new handle.
    elements = sdaiCreateAggrBN(storey, "Elements");
    EXPECT_EQ(showInverse(wall, "IsIn"), name(secondStorey));
    edmiDeleteInstanceAndReferences(secondStorey);
    EXPECT_EQ(showInverse(wall, "IsIn"), "[26]");
    // Each wall is created after the index exists. It is read once with no referrer and again
    // after it was added, so an outdated entry for a new id would show.
    for (int i = 0; i != 100; ++i) {
        const SdaiInstance newWall = make("Wall");
        EXPECT_EQ(showInverse(newWall, "IsIn"), "[26]");
        add(elements, newWall);
        EXPECT_EQ(showInverse(newWall, "IsIn"), name(storey));
    }

    // An inverse can be changed only through the explicit attribute at the other end.
    sdaiPutAttrBN(wall, "IsIn", sdaiINSTANCE, &storey);
    EXPECT_EQ(sdaiErrorQuery(), kReadOnly);
}

TEST_F(Instances, ExtentsHoldExactlyOneType) {
    // The extent is requested while it is still empty, and the same handle must follow every later
    // creation and deletion. The ThickWall doesn't appear in it, although it is a kind of Wall.
    const SdaiAggregate walls = sdaiGetEntityExtent(model, sdaiGetEntity(model, "Wall"));
    EXPECT_EQ(sdaiGetMemberCount(walls), 0);
    const SdaiInstance first = make("Wall"), second = make("Wall"), third = make("Wall");
    make("ThickWall");
    EXPECT_EQ(edmiGetAggrType(walls), sdaiEXTENT);
    EXPECT_EQ(showMembers(walls), name(first) + ", " + name(second) + ", " + name(third));
    edmiDeleteInstanceAndReferences(second);
    EXPECT_EQ(showMembers(walls), name(first) + ", " + name(third));
    EXPECT_EQ(sdaiGetEntityExtent(model, sdaiGetEntity(model, "Wall")), walls)
        << "there is only one, which callers never free";

    tSdaiSelect record{.kind = sdaiINSTANCE};
    record.value.id = first;
    // Membership follows from creating and deleting instances, so adding by hand is refused, even
    // for a wall that is already a member.
    sdaiAdd(walls, sdaiSELECT, &record);
    EXPECT_EQ(sdaiErrorQuery(), kReadOnly);
    EXPECT_EQ(sdaiGetEntityExtent(model, 0), 0u);
    EXPECT_EQ(sdaiErrorQuery(), sdaiNoSuchType);
}

TEST_F(Instances, HaveStepIdsFromTheirFileOrTheNextFreeOnes) {
    // Starts at 9, so that the 1 expected below must have been written by the call.
    int stepId = 9;
    const SdaiInstance wall = make("Wall");
    edmiGetStepIdOfInstance(wall, &stepId);
    EXPECT_EQ(stepId, 1);
    edmiGetStepIdOfInstance(wall + 1, &stepId);
    EXPECT_EQ(sdaiErrorQuery(), sdaiNoSuchInstance);

    // From here on the model is built by hand with the store's own classes, which lets the test
    // choose the step ids.
    Database& database = *Database::current();
    const Schema& schema = *database.findSchema("Trial")->schema;
    auto modelFromFile = std::make_unique<Model>("data", database.findSchema("Trial")->schema);
    Batch batch;
    const EntityIndex storey = schema.findEntity("Storey"), owner = schema.findEntity("Owner");
    batch.count = 2;
    batch.instances = static_cast<Instance*>(batch.arena.allocate(2 * sizeof(Instance)));
    batch.firstId = modelFromFile->reserveIds(2);
    auto* values = static_cast<Value*>(batch.arena.allocate(2 * sizeof(Value)));
    // The arena returns raw memory, so the values must be constructed before an instance points to
    // them.
    std::uninitialized_default_construct_n(values, 2);
    // Both instances point to the same values. The two belong to the storey, for Elements and
    // Others; Owner has no attributes and uses none.
    batch.instances[0] = {values, 2147483646, storey, 0};
    batch.instances[1] = {values, 3, owner, 0};
    // The first id must be copied now, since the batch is moved away in the next statement.
    const SdaiInstance first = batch.firstId;
    modelFromFile->adopt(std::move(batch));
    // 2147483646 is one less than the largest int, so at most one more id fits above it. The four
    // instances created below must therefore also get free numbers from lower down, skipping 3.
    modelFromFile->setLastStepId(2147483646);
    const SdaiModel modelId = database.addOrReplaceModel("DataRepository", std::move(modelFromFile));

    EXPECT_EQ(edmiClassifyInstance(wall), sdaiNoSuchInstance) << "the old model is gone";
    const auto stepIdOf = [&](SdaiInstance id) {
        edmiGetStepIdOfInstance(id, &stepId);
        EXPECT_EQ(sdaiErrorQuery(), sdaiOK);
        return stepId;
    };
    EXPECT_EQ(stepIdOf(first), 2147483646);
    EXPECT_EQ(stepIdOf(first + 1), 3);
    // insert reports false for a number already in the set, which includes the two from the batch.
    // The smallest is checked at the end, because an overflow would give a negative number that is
    // still unique.
    std::set<int> usedStepIds{3, 2147483646};
    for (int i = 0; i != 4; ++i)
        EXPECT_TRUE(usedStepIds.insert(stepIdOf(sdaiCreateInstanceBN(modelId, "Owner"))).second);
    EXPECT_GT(*usedStepIds.begin(), 0);
}

// If each deletion searched all references to the owner, this would take billions of steps.
TEST_F(Instances, WithACommonOwnerAreDeletedInLinearTime) {
    const SdaiInstance owner = make("Owner");
    // The walls are deleted in the order of creation. Searching through the references of the
    // owner could take about 100,000 * 100,000 / 2 steps, or 5 billion in each round.
    for (int round = 0; round != 3; ++round) {
        std::vector<SdaiInstance> walls;
        for (int i = 0; i != 100'000; ++i) {
            walls.push_back(sdaiCreateInstanceBN(model, "Wall"));
            sdaiPutAttrBN(walls.back(), "History", sdaiINSTANCE, &owner);
        }
        for (SdaiInstance wall : walls) edmiDeleteInstanceAndReferences(wall);
    }
    // After 300,000 references have come and gone, the one that is still alive must be found when
    // the owner is deleted.
    const SdaiInstance last = make("Wall");
    refer(last, "History", owner);
    edmiDeleteInstanceAndReferences(owner);
    EXPECT_EQ(show(last, "History"), "[26]");
}

// After each of thousands of edits, compares the inverse attributes of one wall with the explicit ones.
TEST_F(Instances, KeepTheirInversesUpToDateDuringRandomEdits) {
    // The fixed seed makes the edits the same in each run, so a failure at a given edit can be
    // repeated.
    std::mt19937 random(7);
    const auto pick = [&](const auto& from) { return from[random() % from.size()]; };
    std::vector<SdaiInstance> walls, storeys, fillings;
    for (int i = 0; i != 10; ++i) {
        walls.push_back(make("Wall"));
        storeys.push_back(make("Storey"));
        fillings.push_back(make("Filling"));
    }
    // The added comma ends the last member like the others, so a search for "#1," finds neither
    // "#12," nor "#11,". A storey whose Elements was never created gives an empty text.
    const auto membersOf = [](SdaiInstance storey) {
        SdaiAggregate elements = 0;
        return sdaiGetAttrBN(storey, "Elements", sdaiAGGR, &elements) ? showMembers(elements) + "," : "";
    };
    for (int edit = 0; edit != 5000; ++edit) {
        // This must be a reference, because case 0 replaces the wall in the vector itself.
        SdaiInstance& wall = walls[random() % walls.size()];
        SdaiAggregate elements = 0;
        switch (random() % 8) {
            // exchange puts a new wall in the vector and returns the old id for deletion. The
            // vectors thus hold only existing instances, and no later edit picks a deleted one.
            case 0: edmiDeleteInstanceAndReferences(std::exchange(wall, make("Wall"))); break;
            case 1: edmiDeleteInstanceAndReferences(std::exchange(storeys[random() % 10], make("Storey"))); break;
            case 2: sdaiCreateAggrBN(pick(storeys), "Elements"); break;
            case 3: sdaiUnsetAttrBN(pick(fillings), "Hole"); break;
            case 4:
            case 5: refer(pick(fillings), "Hole", wall); break;
            default:
                // Reached for 6 and 7, so a quarter of the edits try to add a wall. Nothing
                // happens until case 2 has given the storey an aggregate; on a storey that has
                // one, case 2 empties it.
                if (sdaiGetAttrBN(pick(storeys), "Elements", sdaiAGGR, &elements)) add(elements, wall);
        }
        const SdaiInstance checkedWall = pick(walls);
        std::string expectedStoreys, expectedFillings;
        // Referrers are expected in ascending order of their ids. Replaced storeys leave the
        // vector unsorted, hence the set. A storey counts once, even if the wall was added to it
        // repeatedly. The fillings are not replaced and are still in the order of creation.
        for (SdaiInstance storey : std::set(storeys.begin(), storeys.end())) {
            if (membersOf(storey).find(name(checkedWall) + ",") != std::string::npos)
                expectedStoreys += (expectedStoreys.empty() ? "" : ", ") + name(storey);
        }
        for (SdaiInstance filling : fillings) {
            if (show(filling, "Hole") == name(checkedWall))
                expectedFillings += (expectedFillings.empty() ? "" : ", ") + name(filling);
        }
        // An assertion that stops the test is used here, since after the first difference the
        // later edits would only repeat it.
        ASSERT_EQ(showInverse(checkedWall, "IsIn"), expectedStoreys.empty() ? "[26]" : expectedStoreys)
            << "edit " << edit;
        ASSERT_EQ(showInverse(checkedWall, "FilledBy"), expectedFillings.empty() ? "[26]" : expectedFillings)
            << "edit " << edit;
    }
}

// Each file that is read has its own header, which replaces the one before it.
TEST(Headers, CanBeReplacedAnyNumberOfTimes) {
    std::unique_ptr<Model> header;
    std::set<std::uint32_t> ids;
    for (int i = 0; i < 70'000; ++i) {
        // The previous header is still alive at this point, so for a moment two models with the
        // same name exist, and the new ids must lead to the new one.
        auto next = std::make_unique<Model>("ifc_HeaderModel", headerSchema());
        const std::uint32_t first = next->create(0), second = next->create(1);
        ASSERT_TRUE(findInstance(first).model == next.get() && findInstance(second).model == next.get());
        // The set is not emptied between rounds: all 140,000 ids must differ, even though most of
        // the models they belonged to are gone.
        ASSERT_TRUE(ids.insert(first).second && ids.insert(second).second) << "an id was used before";
        // The assignment destroys the header of the round before. It comes last, so that the
        // checks run while both exist.
        header = std::move(next);
    }
}

}    // namespace
}    // namespace sdai
