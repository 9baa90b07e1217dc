/*
 * Checks the order in which ElementCreatorSet runs its creators, what it does when they fail, and
 * how it finds equal ones and assigns ids. LoggingCreator appends its one-letter name to a log
 * that the fixture owns, so a single string shows the whole order of creation. Each creator can
 * name another that it needs, a pass to run in and a way to fail. Since each one makes a Level,
 * the number of levels in the document shows what is left after a run.
 */
#include "host/document/model/BuiltInParameters.h"
#include "module/import/creation/ElementCreatorSet.h"

#include "host/base/Resources.h"
#include "host/elements/sketch/DatumPlane.h"
#include "module/import/creation/LevelElementCreator.h"
#include "module/import/session/ImportTexts.h"
#include "tests/module/import/creation/CreatorTest.h"

namespace {

using ::testing::ElementsAre;

// Creates a level after the element that it needs, and logs its name. "!" before the name means that the needed element
// is missing.
class LoggingCreator final : public ElementCreator {
public:
    // Fails stops before anything is added to the document. FailsHalfway and Throws strike after
    // the level was added and its id set, so the set has something to remove.
    enum Fault { None, Fails, FailsHalfway, Throws };
    LoggingCreator(std::string& log, char name, ElementCreatorId needs = invalidCreatorId,
                   CreationPass pass = CreationPass::Others, Fault fault = None)
        : ElementCreator("id"), log_(log), name_(name), needs_(needs), pass_(pass), fault_(fault) {}
    CreationPass getPass() const override { return pass_; }
    bool isValid() const override { return true; }
    // Compares names only and ignores what the creators need. The cast is unchecked, so `other`
    // has to be a LoggingCreator too.
    bool isEqual(const ElementCreator& other) const override {
        return static_cast<const LoggingCreator&>(other).name_ == name_;
    }

private:
    Err createInternal() override {
        // Asking for the id creates the needed element if it is not there yet, so that creator
        // logs its name before this one does. The id is invalid when the two need each other,
        // because the other is still being created.
        if (needs_ != invalidCreatorId && !getSet().getElementIdForCreator(needs_).isValid()) log_ += '!';
        log_ += name_;
        if (fault_ == Fails) return 1;
        setElementId(getDocument().add(std::make_unique<Level>(AString(std::string(1, name_)), 0)).getId());
        if (fault_ == Throws) throw std::runtime_error("test");
        // Converts to 1, an error, for FailsHalfway and to 0 otherwise.
        return fault_ == FailsHalfway;
    }
    std::string& log_;
    char name_;
    ElementCreatorId needs_;
    CreationPass pass_;
    Fault fault_;
};

class Creators : public CreatorTest {
protected:
    void add(ElementCreatorId id, char name, ElementCreatorId needs = invalidCreatorId,
             CreationPass pass = CreationPass::Others, LoggingCreator::Fault fault = LoggingCreator::None) {
        set.addCreator(id, std::make_unique<LoggingCreator>(log, name, needs, pass, fault));
    }
    std::string log;
};

TEST_F(Creators, CreateWhatTheyNeedFirst) {
    add(1, 'a', 3);
    add(2, 'r', invalidCreatorId, CreationPass::Rooms);
    add(3, 'b');
    add(4, 'f', invalidCreatorId, CreationPass::Families);
    add(5, 'c', 6);    // c and d need each other
    add(6, 'd', 5);
    create();
    // The family pass comes first and gives f. Among the others, a asks for b, which gives "ba",
    // and b is not run again at its own turn. Then c asks for d, which asks for the unfinished c
    // and gets nothing, hence "!d" before c. The room pass comes last with r.
    EXPECT_EQ(log, "fba!dcr");
    // All six exist: a missing needed element does not keep d from being created.
    EXPECT_EQ(document->getElements<Level>().size(), 6u);
    EXPECT_EQ(document->getElement(set.findElementId(1))->getParameterValue(IFC_GUID), StringParameterValue("id"));
}

TEST_F(Creators, FailWithoutAffectingOthers) {
    add(1, 'a', invalidCreatorId, CreationPass::Others, LoggingCreator::Fails);
    add(2, 'b', invalidCreatorId, CreationPass::Families, LoggingCreator::Throws);
    add(3, 'c', invalidCreatorId, CreationPass::Others, LoggingCreator::FailsHalfway);
    add(4, 'd');
    // An infinite height makes this creator fail as well, although it is of another class and logs
    // nothing.
    set.addCreator(5, std::make_unique<LevelElementCreator>("high", std::numeric_limits<double>::infinity(), ""));
    create();
    // b leads because of its pass. The names of failing creators appear too, as they are logged
    // before the fault takes effect.
    EXPECT_EQ(log, "bacd");
    // Only the level of d is left. Those of b and c had been added already and were taken out
    // again.
    EXPECT_EQ(document->getElements<Level>().size(), 1u);
    // The four failures share one text, which lists the creator ids in the order in which they
    // failed.
    EXPECT_THAT(session.getWarnings().getTexts(),
                ElementsAre(loadAndFormatResourceString(IDS_IFC_NOT_CREATED) + " #2 #1 #3 #5"));
    EXPECT_EQ(session.getWarnings().getLosses().size(), 1u);
}

TEST_F(Creators, AreFoundIfEqual) {
    add(7, 'a', 3);
    add(8, 'b', 3);
    const auto makeCreator = [&](char name, ElementCreatorId needs) {
        return std::make_unique<LoggingCreator>(log, name, needs);
    };
    // Finds 8 although that creator needs 3 and this one needs 4, since equality is left to
    // isEqual(). Neither has been created yet.
    EXPECT_EQ(set.findEqualCreator(*makeCreator('b', 4)), 8);
    EXPECT_EQ(set.findEqualCreator(*makeCreator('c', 3)), invalidCreatorId);
    // The name matches, but a creator of another class is never equal.
    EXPECT_EQ(set.findEqualCreator(LevelElementCreator("b", 0, "")), invalidCreatorId);
}

TEST_F(Creators, HaveUniqueIds) {
    const auto makeCreator = [&] { return std::make_unique<LoggingCreator>(log, 'x'); };
    EXPECT_EQ(set.addCreator(7, makeCreator()), 7);
    // The id 7 is taken, so the set hands out one of its own. These start at -1000 and count down,
    // also for newCreatorId and invalidCreatorId.
    EXPECT_EQ(set.addCreator(7, makeCreator()), -1000);
    EXPECT_EQ(set.addCreator(newCreatorId, makeCreator()), -1001);
    EXPECT_EQ(set.addCreator(invalidCreatorId, makeCreator()), -1002);
    EXPECT_FALSE(set.getElementIdForCreator(8).isValid());
    // The default level comes into being when it is asked for, without create(). Asking again
    // below gives the same level, not a second one.
    const ElementId level = set.getElementIdForCreator(defaultLevelCreatorId);
    EXPECT_EQ(document->getElementAs<Level>(level)->getName(), AString::loadString(IDS_DEFAULT));
    EXPECT_TRUE(set.getStoreys().getPlan(level).sketchPlane.isValid());
    EXPECT_EQ(set.getElementIdForCreator(defaultLevelCreatorId), level);
}

}    // namespace
