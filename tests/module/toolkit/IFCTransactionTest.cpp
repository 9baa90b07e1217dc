/*
 * Nested transactions on one file are opened, committed, rolled back or abandoned here, and the
 * names of the surviving materials show which entities each ending kept or deleted. The fixture
 * creates a material under the innermost open transaction and reads the names back from the model.
 * Transactions have to end from the inside out, and a commit hands the entities to the enclosing
 * transaction, which may still delete them. Handle owners are a second way for entities to
 * disappear, so their interplay with transactions is covered too.
 */
#include "IFCTransaction.h"

#include "IFCAnyHandleOwner.h"
#include "IFCAnyHandleOwnerArr.h"
#include "OpenFile.h"

namespace {

class IFCTransactionTest : public OpenFile {
protected:
    IFCAnyHandle make(const char* name) { return file->createMaterial(IFCLabel(name)); }

    // The names come in the order of getEntityList. The ElementsAre expectations rely on this
    // being the order of creation.
    std::vector<std::string> materials() const {
        std::vector<IFCAnyHandle> found;
        file->getEDMModel().getEntityList(IFCEntityType::IfcMaterial, found, IFCSubtypes::Exclude);
        std::vector<std::string> names;
        for (const IFCAnyHandle& material : found) names.push_back(material.getString("Name").toUtf8());
        return names;
    }
};

using ::testing::ElementsAre;
using ::testing::IsEmpty;

TEST_F(IFCTransactionTest, IsRequiredByConstructors) {
    EXPECT_REFUSED(make("Steel"), InvalidOperationException, "A transaction is required for this operation.");
    // Even an empty handle gets the message about the transaction, so that condition is tested
    // before the handle is.
    EXPECT_REFUSED(file->addHandle(IFCAnyHandle()), InvalidOperationException,
                   "A transaction is required for this operation.");
    EXPECT_THAT(materials(), IsEmpty());
}

TEST_F(IFCTransactionTest, RollsBackUnlessCommitted) {
    IFCTransaction outermost(*file);
    make("before");
    {
        IFCTransaction abandoned(*file);
        make("first");
        {
            IFCTransaction inner(*file);
            make("second");
            inner.commit();    // its entities now belong to the abandoned transaction
        }
        // Created after inner has ended, so it belongs directly to abandoned. That one ends
        // uncommitted in its destructor and must delete "first", "second" and "third" together.
        make("third");
    }
    {
        IFCTransaction kept(*file);
        make("after");
        kept.commit();
    }
    EXPECT_THAT(materials(), ElementsAre("before", "after"));
    // The empty transaction that follows is rolled back by its destructor and must not reach back
    // to entities committed before it.
    outermost.commit();

    { IFCTransaction next(*file); }
    EXPECT_THAT(materials(), ElementsAre("before", "after")) << "the commit is final";
}

TEST_F(IFCTransactionTest, EndsOnceAndInOrder) {
    IFCTransaction outer(*file);
    IFCTransaction inner(*file);
    make("Steel");
    // A refused call leaves both transactions open, otherwise the commit of inner and the rollback
    // of outer below would fail.
    EXPECT_REFUSED(outer.commit(), InvalidOperationException, "The transaction is not properly nested.");
    EXPECT_REFUSED(outer.rollBack(), InvalidOperationException, "The transaction is not properly nested.");
    inner.commit();
    EXPECT_REFUSED(inner.rollBack(), InvalidOperationException, "The transaction is already committed or aborted.");
    EXPECT_THAT(materials(), ElementsAre("Steel"));
    outer.rollBack();
    EXPECT_THAT(materials(), IsEmpty());
    EXPECT_REFUSED(outer.commit(), InvalidOperationException, "The transaction is already committed or aborted.");
}

// After memory has run out, an inner transaction doesn't delete its entities, because this needs memory. The outer one
// must still be able to end, and to delete them when there is memory again.
TEST_F(IFCTransactionTest, LeavesUndeletedEntitiesToTheOuterOne) {
    IFCTransaction outer(*file);
    {
        IFCTransaction inner(*file);
        make("Steel");
        // Makes the creation of "Glass" fail. The fixture's destructor resets this simulated
        // failure.
        sdai::testing::failCall("sdaiCreateInstanceBN", 1, sdaiOutOfStore);
        EXPECT_THROW(make("Glass"), InvalidOperationException);
    }
    EXPECT_THAT(materials(), ElementsAre("Steel"));
    outer.rollBack();
    EXPECT_THAT(materials(), IsEmpty());
}

TEST_F(IFCTransactionTest, IsNotRolledBackWithItsClone) {
    std::optional<IFCTransaction> original(std::in_place, *file);
    make("Steel");
    std::unique_ptr<IFCTransaction> clone(original->__cloneForAPIOnly());
    // Destroying an uncommitted clone must not roll back, although destroying the original would.
    clone.reset();
    EXPECT_THAT(materials(), ElementsAre("Steel"));

    clone.reset(original->__cloneForAPIOnly());
    clone->commit();
    // Because original was ended through its clone, neither its rollBack nor its destructor may
    // take this transaction for its own and delete "Glass".
    IFCTransaction next(*file);    // at the same level as the ended one
    make("Glass");
    EXPECT_REFUSED(original->rollBack(), InvalidOperationException, "The transaction is already committed or aborted.");
    original.reset();
    EXPECT_THAT(materials(), ElementsAre("Steel", "Glass"));
    next.commit();
}

// The file is replaced while a transaction on the old one is still open.
TEST_F(IFCTransactionTest, MayOutliveItsFile) {
    std::optional<IFCTransaction> abandoned(std::in_place, *file);
    make("Steel");
    file = IFCFileOwner::create(ifc2x3());
    // No transaction is open on the new file, yet createInstance succeeds, unlike createMaterial
    // in the first test.
    file->createInstance("IfcMaterial").set("Name", "Glass");
    abandoned.reset();
    EXPECT_THAT(materials(), ElementsAre("Glass"));
}

TEST_F(IFCTransactionTest, IgnoresEntitiesThatAHandleOwnerDeleted) {
    IFCTransaction transaction(*file);
    { const IFCAnyHandleOwner owner(make("Steel")); }
    EXPECT_THAT(materials(), IsEmpty());
    DiagnosticRecorder recorder;
    // "Steel" was created in this transaction but is already gone, so the rollback has to pass
    // over it without a warning.
    transaction.rollBack();
    EXPECT_THAT(recorder.texts(Diagnostic::Warning), IsEmpty());
}

TEST_F(IFCTransactionTest, HandleOwnersDeleteWhatTheyStillHold) {
    IFCTransaction transaction(*file);
    IFCAnyHandle relinquished;
    {
        IFCAnyHandleOwner held(make("held"));
        IFCAnyHandleOwner used(make("used"));
        used.use();
        IFCAnyHandleOwner moved(make("moved"));
        IFCAnyHandleOwnerArr owners;
        owners.acquireOne(moved);
        EXPECT_FALSE(moved.ptr().hasValue());
        owners.acquireOne(make("handed on"));
        // The second entity is no longer deleted with owners, but its slot stays, so the size is
        // still 2.
        relinquished = owners.relinquish(1);
        EXPECT_EQ(owners.size(), 2);
    }
    EXPECT_THAT(materials(), ElementsAre("used", "handed on"));
    EXPECT_EQ(relinquished.getString("Name"), AString("handed on"));
    transaction.commit();
}

}    // namespace
