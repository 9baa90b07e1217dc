/*
 * Checks how a document keeps elements, their graphics and its name lookups consistent while
 * elements are changed, deleted and restored. Most tests start from three plates, one lying on
 * another, and count through the plates' own counters how often graphics are built or elements
 * checked. The graphics tests change one input and then draw, because building happens on demand.
 * The transaction tests rely on a scope that ends without a commit putting the earlier state back.
 * The deletion tests follow the links from an element to those that need it.
 */
#include <gmock/gmock.h>

#include "host/base/DiagnosticListener.h"
#include "host/document/model/BuiltInParameters.h"
#include "host/document/model/Names.h"
#include "tests/host/document/model/Plates.h"
#include "tests/host/elements/shells/Building.h"

using testing::ElementsAre;

namespace {

// The document must stay the first member, since the initializers below add to it in the order of
// declaration. `high` needs the id of `low`, so that order matters as well. With a thickness of
// 0.5, `low` reaches from 0 to 0.5 and `high` from 0.5 to 1, while `separate` starts at 0.
struct Plates {
    ADocument document;
    PlateType& type = document.add(std::make_unique<PlateType>(0.5));
    Plate& low = addPlate(4);
    Plate& high = addPlate(2, low.getId());
    Plate& separate = addPlate(3);

    // The type is assigned before the plate is handed to the document, which owns it from then on.
    // Without a plate below, the default id finds no element and the plate starts at a height of
    // 0.
    Plate& addPlate(double width, ElementId plateBelow = {}) {
        auto plate = std::make_unique<Plate>(width, plateBelow);
        plate->changeTypeIdInternal(type.getId());
        return document.add(std::move(plate));
    }
    // The counts are totals since each plate was created, not builds caused by this call. A plate
    // whose graphics are still valid keeps its number.
    std::vector<int> drawAndCountBuilds() {
        for (const Plate* plate : {&low, &high, &separate}) plate->getGRep();
        return {low.timesGraphicsBuilt, high.timesGraphicsBuilt, separate.timesGraphicsBuilt};
    }
};

}    // namespace

TEST(Graphics, AreBuiltOnDemandAndRebuiltOnlyAfterChanges) {
    Plates plates;
    EXPECT_EQ(plates.low.timesGraphicsBuilt, 0);
    EXPECT_THAT(plates.drawAndCountBuilds(), ElementsAre(1, 1, 1));
    EXPECT_THAT(plates.drawAndCountBuilds(), ElementsAre(1, 1, 1));

    // The volume below is width 5 times depth 1 times thickness 0.5, that is 2.5.
    plates.low.setWidth(5);
    EXPECT_THAT(plates.drawAndCountBuilds(), ElementsAre(2, 2, 1));    // `high` gets its height from the top of `low`
    EXPECT_NEAR(volumeOf(plates.low), 2.5, 1e-12);

    // Dependence runs only upwards: `low` doesn't use anything of `high`, so its count stays at 2.
    plates.high.setWidth(1);
    EXPECT_THAT(plates.drawAndCountBuilds(), ElementsAre(2, 3, 1));

    // All three plates share the type, so each count rises by one. The top of `high` is now 1 + 1
    // = 2.
    plates.type.setThickness(1);
    EXPECT_THAT(plates.drawAndCountBuilds(), ElementsAre(3, 4, 2));
    BBox box;
    ASSERT_EQ(plates.high.getGRep()->getBBox(box), 0);
    EXPECT_DOUBLE_EQ(box.max.z, 2);

    // A plate may refer to an id that no element ever had.
    plates.separate.setPlateBelow(ElementId(4711));
    // A missing plate below counts as height 0, so the build succeeds. Drawing again must not
    // repeat it, even though the id still leads nowhere.
    EXPECT_THAT(plates.drawAndCountBuilds(), ElementsAre(3, 4, 3));
    EXPECT_THAT(plates.drawAndCountBuilds(), ElementsAre(3, 4, 3));
}

TEST(Graphics, AreRebuiltWhenTheirPartsChange) {
    class Assembly final : public ElementKind<Assembly> {
    public:
        explicit Assembly(std::vector<ElementId> parts) : parts_(std::move(parts)) {}

    protected:
        Err makeGRep(GRep& rep) const override {
            // The assembly never names the plate type. It reaches the thickness only through the
            // shared graphics of its parts, so the dependence has to be passed on from there.
            for (ElementId part : parts_)
                rep.attachSubNode(std::make_unique<GInstance>(getDocument()->getElement(part)->shareGRep(),
                                                              Trf::translation({0, 9, 0})));
            return 0;
        }

    private:
        std::vector<ElementId> parts_;
    };
    Plates plates;
    // Returns -1 if there is no bounding box, which can't be confused with the top of a plate.
    const auto getTop = [](const Element& element) {
        BBox box;
        return element.getGRep()->getBBox(box) == 0 ? box.max.z : -1;
    };
    // The assembly must depend on the type of its plate, too, even if the plate's graphics were built before.
    plates.drawAndCountBuilds();
    // The top is 0.5 + 0.5 = 1 at first and 3 + 3 = 6 after the change of thickness. The
    // translation runs along y and leaves the heights alone.
    const Assembly& assembly = plates.document.add(std::make_unique<Assembly>(std::vector{plates.high.getId()}));
    EXPECT_DOUBLE_EQ(getTop(assembly), 1);
    plates.type.setThickness(3);
    EXPECT_DOUBLE_EQ(getTop(assembly), 6);
}

TEST(Graphics, AreNullWithAWarningIfTheyDependOnThemselves) {
    class SelfDependentElement final : public ElementKind<SelfDependentElement> {
    protected:
        // Asks for the very graphics that are being built. The inner request has to end with null
        // rather than start another build, and the error returned here then makes the outer
        // request null, too.
        Err makeGRep(GRep&) const override { return getDocument()->getElement(getId())->getGRep() ? 0 : 1; }
    };
    ADocument document;
    DiagnosticRecorder recorder;
    EXPECT_FALSE(document.add(std::make_unique<SelfDependentElement>()).getGRep());
    EXPECT_EQ(recorder.texts(Diagnostic::Warning).size(), 1u);
}

TEST(Graphics, AreRebuiltForNewElementsIfTheySearchTheDocument) {
    class PlateWidths final : public ElementKind<PlateWidths> {
    protected:
        Err makeGRep(GRep& rep) const override {
            // The result depends on which plates exist, not just on those found now. A plate added
            // later must therefore make these graphics outdated although none of the plates drawn
            // before has changed.
            for (const Plate* plate : getDocument()->getElements<Plate>())
                rep.attachSubNode(std::make_unique<GLine>(XYZ(), XYZ(plate->getWidth(), 0, 0)));
            return 0;
        }
    };
    Plates plates;
    const PlateWidths& widths = plates.document.add(std::make_unique<PlateWidths>());
    EXPECT_EQ(widths.getGRep()->numSubNodes(), 3);
    plates.addPlate(9);
    EXPECT_EQ(widths.getGRep()->numSubNodes(), 4);
}

TEST(Transaction, UndoesManyKindsOfChanges) {
    Plates plates;
    ADocument& document = plates.document;
    plates.drawAndCountBuilds();
    const ElementId high = plates.high.getId(), low = plates.low.getId();
    ElementId added;
    {
        // It is never committed, so the end of the block undoes everything in it.
        Transaction transaction(document, "Everything at once");
        plates.low.setWidth(9);
        plates.low.setName("Wide");
        plates.low.addParamAString(ALL_MODEL_INSTANCE_COMMENTS, "new");
        added = plates.addPlate(1).getId();
        // Changes an element that is itself new in this transaction. Undoing must remove it rather
        // than bring back its earlier width.
        document.getElementAs<Plate>(added)->setWidth(2);
        // `high` names `low` as a parent and is deleted with it.
        EXPECT_EQ(document.deleteElementAndChildren(low), 0);
        EXPECT_FALSE(document.getElement(high));
    }
    EXPECT_FALSE(document.getElement(added));
    EXPECT_EQ(document.getElement(low), &plates.low);    // the same object, so pointers are valid again
    EXPECT_EQ(document.getElement(high), &plates.high);
    EXPECT_DOUBLE_EQ(plates.low.getWidth(), 4);
    EXPECT_EQ(plates.low.getName(), "");
    // The comment parameter was added within the transaction, so the plate must lack it again
    // rather than hold an empty text.
    EXPECT_FALSE(plates.low.getParameterValue(ALL_MODEL_INSTANCE_COMMENTS));
    // The graphics must match the restored width, too: 4 * 1 * 0.5 = 2.
    EXPECT_NEAR(volumeOf(plates.low), 2, 1e-12);
    EXPECT_EQ(document.getElements<Plate>().size(), 3u);
}

// An outer transaction includes the changes of inner ones, unless they were undone.
TEST(Transaction, CanBeNested) {
    // Runs the four combinations of committing and undoing, each with fresh plates.
    for (const bool outerCommits : {true, false})
        for (const bool innerCommits : {true, false}) {
            SCOPED_TRACE(testing::Message() << outerCommits << innerCommits);
            Plates plates;
            ElementId addedInOuter, addedInInner;
            {
                Transaction outer(plates.document);
                plates.low.setWidth(5);
                addedInOuter = plates.addPlate(1).getId();
                {
                    SubTransaction inner(plates.document);
                    plates.low.setWidth(6);
                    plates.separate.setWidth(6);
                    // Deletes an element that exists only because of the outer transaction. If
                    // just the inner one is undone, the element must come back; if both are, it
                    // must not.
                    plates.document.deleteElementAndChildren(addedInOuter);
                    plates.document.deleteElementAndChildren(plates.high.getId());
                    addedInInner = plates.addPlate(1).getId();
                    if (innerCommits) inner.commit();
                }
                EXPECT_EQ(plates.document.getElement(addedInOuter) != nullptr, !innerCommits);
                EXPECT_EQ(plates.low.getWidth(), innerCommits ? 6 : 5);
                if (outerCommits) outer.commit();
            }
            const bool isInnerKept = outerCommits && innerCommits;
            // The width goes from 4 to 5 in the outer and to 6 in the inner transaction, so it
            // shows which of the two survived.
            EXPECT_EQ(plates.low.getWidth(), isInnerKept ? 6 : outerCommits ? 5 : 4);
            EXPECT_EQ(plates.separate.getWidth(), isInnerKept ? 6 : 3);
            EXPECT_EQ(plates.document.getElement(addedInOuter) != nullptr, outerCommits && !innerCommits);
            EXPECT_EQ(plates.document.getElement(addedInInner) != nullptr, isInnerKept);
            // Of the 3 plates plus the one added outside, the inner transaction deletes two and
            // adds one, which gives 3. If only the outer one is kept, there are 3 + 1 = 4. If the
            // outer one is undone, the first 3 are left.
            EXPECT_EQ(plates.document.getElements<Plate>().size(), outerCommits && innerCommits ? 3u
                                                                   : outerCommits               ? 4u
                                                                                                : 3u);
        }
}

TEST(Transaction, RestoresTheOriginalStateAfterAnInnerOneWasUndone) {
    Plates plates;
    {
        Transaction outer(plates.document);
        {
            SubTransaction inner(plates.document);
            plates.low.setWidth(6);
        }
        // Undoing the inner transaction has already put back 4. This later change belongs to the
        // outer one, which must still know the 4 and not take 6 or 7 for the original.
        plates.low.setWidth(7);
    }
    EXPECT_EQ(plates.low.getWidth(), 4);
}

TEST(Deletion, IncludesDependentElements) {
    Plates plates;
    ADocument& document = plates.document;
    EXPECT_NE(document.deleteElementAndChildren(ElementId(4711)), 0);
    EXPECT_NE(document.deleteElementAndChildren({}), 0);

    // Once `high` lies on `separate`, it is no longer deleted with `low`.
    const ElementId low = plates.low.getId(), high = plates.high.getId();
    for (int times = 0; times < 20; ++times)    // often enough that the lists of dependents are rebuilt
        for (const Plate* below : {&plates.low, &plates.separate}) {
            plates.high.setPlateBelow(below->getId());
            // The result includes the element asked for, so 2 means `low` and `high`, and 1 means
            // `low` alone. The last round leaves `high` on `separate`.
            EXPECT_EQ(document.getWithDependents({&low, 1}).size(), below == &plates.low ? 2u : 1u);
        }
    EXPECT_EQ(document.deleteElementAndChildren(low), 0);
    EXPECT_FALSE(document.getElement(low));
    EXPECT_TRUE(document.getElement(high));

    // The two plates that are left use this type and are deleted with it.
    const ElementId type = plates.type.getId();
    EXPECT_EQ(document.deleteElementAndChildren(type), 0);
    EXPECT_TRUE(document.getElements<Plate>().empty());
}

TEST(Deletion, RemovesNewElementsThatAreNotUsed) {
    ADocument document;
    const UndoMgrInterface changes(document);
    const auto makePlate = [&](bool isUsed) {
        const ElementId id = document.add(std::make_unique<Plate>(1)).getId();
        // Deletes the element at the end of its scope unless useElement() was called. The return
        // value is computed before that, so the id returned for an unused plate belongs to an
        // element that is already gone.
        IFCElementSetMoribund moribund(document, id);
        return isUsed ? moribund.useElement() : id;
    };
    const ElementId used = makePlate(true), unused = makePlate(false);
    EXPECT_TRUE(document.getElement(used));
    EXPECT_FALSE(document.getElement(unused));
    EXPECT_THAT(changes.getNewElements(), ElementsAre(used));
}

TEST(Regeneration, UpdatesOnlyChangedElements) {
    Plates plates;
    const RegenerateOptions options("DocumentTest");
    EXPECT_EQ(plates.document.regenerate(options), 0);
    EXPECT_EQ(plates.low.timesChecked, 1);
    // Two changes before one regeneration lead to a single check, so the count rises from 1 to 2.
    // `low` isn't checked again, because it doesn't depend on `high`.
    plates.high.setWidth(7);
    plates.high.setWidth(8);
    EXPECT_EQ(plates.document.regenerate(options), 0);
    EXPECT_EQ(plates.low.timesChecked, 1);
    EXPECT_EQ(plates.high.timesChecked, 2);
    // A width that isn't positive makes makeConsistent() fail. The second regeneration returns 0
    // because nothing has changed since, not because the plate was corrected.
    plates.separate.setWidth(-1);
    EXPECT_EQ(plates.document.regenerate(options), 1);
    EXPECT_EQ(plates.document.regenerate(options), 0);    // each error is reported once
}

TEST(Document, KnowsWhichNamesAreFree) {
    ADocument document;
    const auto addPlateType = [&](const char* name) {
        PlateType& type = document.add(std::make_unique<PlateType>(1));
        type.setName(makeNameUnique<PlateType>(document, name));
        return &type;
    };
    PlateType* const first = addPlateType("Oak");
    // "oak" collides with "Oak" because case is ignored, yet the spelling asked for is kept. The
    // next "Oak" finds both the plain name and number 2 taken and gets number 3. Names are
    // compared within a class, so a Plate could still be called "Oak".
    PlateType* const second = addPlateType("oak");
    EXPECT_EQ(second->getName(), "oak 2");
    EXPECT_EQ(addPlateType("Oak")->getName(), "Oak 3");
    EXPECT_TRUE(isNameFree<Plate>(document, "Oak"));

    first->setName("Ash");
    EXPECT_FALSE(isNameFree<PlateType>(document, "ASH"));
    EXPECT_TRUE(isNameFree<PlateType>(document, "Oak"));
    {
        const Transaction undone(document, "Rename");
        first->setName("Elm");
        EXPECT_TRUE(isNameFree<PlateType>(document, "Ash"));
        EXPECT_EQ(document.deleteElementAndChildren(second->getId()), 0);
        EXPECT_TRUE(isNameFree<PlateType>(document, "Oak 2"));
        // A class is indexed when one of its names is first needed.
        EXPECT_TRUE(isNameFree<ElementType>(document, "Oak 2"));
    }
    // Undoing has to correct the name lookup along with the elements. That includes the lookup for
    // ElementType, which was first needed while `second` was deleted and so started without "oak
    // 2".
    EXPECT_FALSE(isNameFree<PlateType>(document, "Ash"));
    EXPECT_FALSE(isNameFree<PlateType>(document, "Oak 2"));
    EXPECT_FALSE(isNameFree<ElementType>(document, "Oak 2"));
    EXPECT_TRUE(isNameFree<PlateType>(document, "Elm"));
}

TEST(Document, FindsElementsByClass) {
    Plates plates;
    EXPECT_EQ(plates.document.getElements<Plate>().size(), 3u);
    // A search by a base class finds elements of derived classes, here the one PlateType.
    EXPECT_EQ(plates.document.getElements<ElementType>().size(), 1u);
    // The id is valid but belongs to another class, which gives null just as a missing element
    // does.
    EXPECT_EQ(plates.document.getElementAs<Plate>(plates.type.getId()), nullptr);
    const std::vector<Element*> all = plates.document.getElements<Element>();
    EXPECT_TRUE(std::is_sorted(all.begin(), all.end(), [](auto* a, auto* b) { return a->getId() < b->getId(); }));
    EXPECT_EQ(plates.low.getClassName(), "Plate");
}
