#include <gmock/gmock.h>

#include "host/base/DiagnosticListener.h"
#include "host/document/model/BuiltInParameters.h"
#include "host/document/model/Names.h"
#include "tests/host/document/model/Samples.h"
#include "tests/host/elements/shells/Building.h"

using testing::ElementsAre;

namespace {

struct Site {
    ADocument document;
    PlateType& type = document.add(std::make_unique<PlateType>(0.5));
    Plate& low = addPlate(4);
    Plate& high = addPlate(2, low.getId());
    Plate& apart = addPlate(3);

    Plate& addPlate(double width, ElementId below = {}) {
        auto plate = std::make_unique<Plate>(width, below);
        plate->changeTypeIdInternal(type.getId());
        return document.add(std::move(plate));
    }
    std::vector<int> drawAndCount() {
        for (const Plate* plate : {&low, &high, &apart}) plate->getGRep();
        return {low.timesMade, high.timesMade, apart.timesMade};
    }
};

}    // namespace

TEST(Graphics, AreBuiltOnDemandAndRebuiltOnlyAfterChanges) {
    Site site;
    EXPECT_EQ(site.low.timesMade, 0);
    EXPECT_THAT(site.drawAndCount(), ElementsAre(1, 1, 1));
    EXPECT_THAT(site.drawAndCount(), ElementsAre(1, 1, 1));

    site.low.setWidth(5);
    EXPECT_THAT(site.drawAndCount(), ElementsAre(2, 2, 1));    // `high` gets its height from the top of `low`
    EXPECT_NEAR(volumeOf(site.low), 2.5, 1e-12);

    site.high.setWidth(1);
    EXPECT_THAT(site.drawAndCount(), ElementsAre(2, 3, 1));

    site.type.setThickness(1);
    EXPECT_THAT(site.drawAndCount(), ElementsAre(3, 4, 2));
    BBox box;
    ASSERT_EQ(site.high.getGRep()->getBBox(box), 0);
    EXPECT_DOUBLE_EQ(box.max.z, 2);

    // A plate may refer to an id that no element ever had.
    site.apart.setBelow(ElementId(4711));
    EXPECT_THAT(site.drawAndCount(), ElementsAre(3, 4, 3));
    EXPECT_THAT(site.drawAndCount(), ElementsAre(3, 4, 3));
}

TEST(Graphics, AreRebuiltWhenTheirPartsChange) {
    class Stack final : public ElementKind<Stack> {
    public:
        explicit Stack(std::vector<ElementId> parts) : parts_(std::move(parts)) {}

    protected:
        Err makeGRep(GRep& rep) const override {
            for (ElementId part : parts_)
                rep.attachSubNode(std::make_unique<GInstance>(getDocument()->getElement(part)->shareGRep(),
                                                              Trf::translation({0, 9, 0})));
            return 0;
        }

    private:
        std::vector<ElementId> parts_;
    };
    Site site;
    const auto height = [](const Element& element) {
        BBox box;
        return element.getGRep()->getBBox(box) == 0 ? box.max.z : -1;
    };
    // The stack must depend on the type of its plate, too, even if the plate's graphics were built before.
    site.drawAndCount();
    const Stack& stack = site.document.add(std::make_unique<Stack>(std::vector{site.high.getId()}));
    EXPECT_DOUBLE_EQ(height(stack), 1);
    site.type.setThickness(3);
    EXPECT_DOUBLE_EQ(height(stack), 6);
}

TEST(Graphics, AreNullWithAWarningIfTheyDependOnThemselves) {
    class Mirror final : public ElementKind<Mirror> {
    protected:
        Err makeGRep(GRep&) const override { return getDocument()->getElement(getId())->getGRep() ? 0 : 1; }
    };
    ADocument document;
    DiagnosticRecorder recorder;
    EXPECT_FALSE(document.add(std::make_unique<Mirror>()).getGRep());
    EXPECT_EQ(recorder.texts(Diagnostic::Warning).size(), 1u);
}

TEST(Graphics, AreRebuiltForNewElementsIfTheySearchTheDocument) {
    class PlateWidths final : public ElementKind<PlateWidths> {
    protected:
        Err makeGRep(GRep& rep) const override {
            for (const Plate* plate : getDocument()->getElements<Plate>())
                rep.attachSubNode(std::make_unique<GLine>(XYZ(), XYZ(plate->getWidth(), 0, 0)));
            return 0;
        }
    };
    Site site;
    const PlateWidths& widths = site.document.add(std::make_unique<PlateWidths>());
    EXPECT_EQ(widths.getGRep()->numSubNodes(), 3);
    site.addPlate(9);
    EXPECT_EQ(widths.getGRep()->numSubNodes(), 4);
}

TEST(Transaction, UndoesManyKindsOfChanges) {
    Site site;
    ADocument& document = site.document;
    site.drawAndCount();
    const ElementId high = site.high.getId(), low = site.low.getId();
    ElementId added;
    {
        Transaction transaction(document, "Everything at once");
        site.low.setWidth(9);
        site.low.setName("Wide");
        site.low.addParamAString(ALL_MODEL_INSTANCE_COMMENTS, "new");
        added = site.addPlate(1).getId();
        document.getElementAs<Plate>(added)->setWidth(2);
        EXPECT_EQ(document.deleteElementAndChildren(low), 0);
        EXPECT_FALSE(document.getElement(high));
    }
    EXPECT_FALSE(document.getElement(added));
    EXPECT_EQ(document.getElement(low), &site.low);    // the same object, so pointers are valid again
    EXPECT_EQ(document.getElement(high), &site.high);
    EXPECT_DOUBLE_EQ(site.low.getWidth(), 4);
    EXPECT_EQ(site.low.getName(), "");
    EXPECT_FALSE(site.low.getParameterValue(ALL_MODEL_INSTANCE_COMMENTS));
    EXPECT_NEAR(volumeOf(site.low), 2, 1e-12);
    EXPECT_EQ(document.getElements<Plate>().size(), 3u);
}

// An outer transaction includes the changes of inner ones, unless they were undone.
TEST(Transaction, CanBeNested) {
    for (const bool outerCommits : {true, false})
        for (const bool innerCommits : {true, false}) {
            SCOPED_TRACE(testing::Message() << outerCommits << innerCommits);
            Site site;
            ElementId addedInOuter, addedInInner;
            {
                Transaction outer(site.document);
                site.low.setWidth(5);
                addedInOuter = site.addPlate(1).getId();
                {
                    SubTransaction inner(site.document);
                    site.low.setWidth(6);
                    site.apart.setWidth(6);
                    site.document.deleteElementAndChildren(addedInOuter);
                    site.document.deleteElementAndChildren(site.high.getId());
                    addedInInner = site.addPlate(1).getId();
                    if (innerCommits) inner.commit();
                }
                EXPECT_EQ(site.document.getElement(addedInOuter) != nullptr, !innerCommits);
                EXPECT_EQ(site.low.getWidth(), innerCommits ? 6 : 5);
                if (outerCommits) outer.commit();
            }
            const bool isInnerKept = outerCommits && innerCommits;
            EXPECT_EQ(site.low.getWidth(), isInnerKept ? 6 : outerCommits ? 5 : 4);
            EXPECT_EQ(site.apart.getWidth(), isInnerKept ? 6 : 3);
            EXPECT_EQ(site.document.getElement(addedInOuter) != nullptr, outerCommits && !innerCommits);
            EXPECT_EQ(site.document.getElement(addedInInner) != nullptr, isInnerKept);
            EXPECT_EQ(site.document.getElements<Plate>().size(), outerCommits && innerCommits ? 3u
                                                                 : outerCommits               ? 4u
                                                                                              : 3u);
        }
}

TEST(Transaction, RestoresTheOriginalStateAfterAnInnerOneWasUndone) {
    Site site;
    {
        Transaction outer(site.document);
        {
            SubTransaction inner(site.document);
            site.low.setWidth(6);
        }
        site.low.setWidth(7);
    }
    EXPECT_EQ(site.low.getWidth(), 4);
}

TEST(Deletion, IncludesDependentElements) {
    Site site;
    ADocument& document = site.document;
    EXPECT_NE(document.deleteElementAndChildren(ElementId(4711)), 0);
    EXPECT_NE(document.deleteElementAndChildren({}), 0);

    // Once `high` lies on `apart`, it is no longer deleted with `low`.
    const ElementId low = site.low.getId(), high = site.high.getId();
    for (int times = 0; times < 20; ++times)    // often enough that the lists of dependents are rebuilt
        for (const Plate* below : {&site.low, &site.apart}) {
            site.high.setBelow(below->getId());
            EXPECT_EQ(document.getWithDependents({&low, 1}).size(), below == &site.low ? 2u : 1u);
        }
    EXPECT_EQ(document.deleteElementAndChildren(low), 0);
    EXPECT_FALSE(document.getElement(low));
    EXPECT_TRUE(document.getElement(high));

    const ElementId type = site.type.getId();
    EXPECT_EQ(document.deleteElementAndChildren(type), 0);
    EXPECT_TRUE(document.getElements<Plate>().empty());
}

TEST(Deletion, RemovesNewElementsThatAreNotUsed) {
    ADocument document;
    const UndoMgrInterface changes(document);
    const auto make = [&](bool isUsed) {
        const ElementId id = document.add(std::make_unique<Plate>(1)).getId();
        IFCElementSetMoribund moribund(document, id);
        return isUsed ? moribund.useElement() : id;
    };
    const ElementId used = make(true), unused = make(false);
    EXPECT_TRUE(document.getElement(used));
    EXPECT_FALSE(document.getElement(unused));
    EXPECT_THAT(changes.getNewElements(), ElementsAre(used));
}

TEST(Regeneration, UpdatesOnlyChangedElements) {
    Site site;
    const RegenerateOptions options("DocumentTest");
    EXPECT_EQ(site.document.regenerate(options), 0);
    EXPECT_EQ(site.low.timesChecked, 1);
    site.high.setWidth(7);
    site.high.setWidth(8);
    EXPECT_EQ(site.document.regenerate(options), 0);
    EXPECT_EQ(site.low.timesChecked, 1);
    EXPECT_EQ(site.high.timesChecked, 2);
    site.apart.setWidth(-1);
    EXPECT_EQ(site.document.regenerate(options), 1);
    EXPECT_EQ(site.document.regenerate(options), 0);    // each error is reported once
}

TEST(Document, KnowsWhichNamesAreFree) {
    ADocument document;
    const auto add = [&](const char* name) {
        PlateType& type = document.add(std::make_unique<PlateType>(1));
        type.setName(makeNameUnique<PlateType>(document, name));
        return &type;
    };
    PlateType* const first = add("Oak");
    PlateType* const second = add("oak");
    EXPECT_EQ(second->getName(), "oak 2");
    EXPECT_EQ(add("Oak")->getName(), "Oak 3");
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
    EXPECT_FALSE(isNameFree<PlateType>(document, "Ash"));
    EXPECT_FALSE(isNameFree<PlateType>(document, "Oak 2"));
    EXPECT_FALSE(isNameFree<ElementType>(document, "Oak 2"));
    EXPECT_TRUE(isNameFree<PlateType>(document, "Elm"));
}

TEST(Document, FindsElementsByClass) {
    Site site;
    EXPECT_EQ(site.document.getElements<Plate>().size(), 3u);
    EXPECT_EQ(site.document.getElements<ElementType>().size(), 1u);
    EXPECT_EQ(site.document.getElementAs<Plate>(site.type.getId()), nullptr);
    const std::vector<Element*> all = site.document.getElements<Element>();
    EXPECT_TRUE(std::is_sorted(all.begin(), all.end(), [](auto* a, auto* b) { return a->getId() < b->getId(); }));
    EXPECT_EQ(site.low.getClassName(), "Plate");
}
