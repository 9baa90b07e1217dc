#include "tests/module/import/ImportFile.h"

namespace {

using ::testing::ElementsAre;

TEST(ImportWarnings, GatherWhatDiffersInItsEndAlone) {
    ImporterIFC importer;
    for (const char* wall : {" #12", " #40", " #7"}) importer.addOrAppendUserWarning("Bad profile:", wall);
    importer.addOrAppendUserWarning("Bad", " luck");    // begins the same, and goes to the first that does
    importer.addOrAppendUserWarning("", "alone");
    EXPECT_THAT(importer.getGenericUserWarnings(), ElementsAre("Bad profile: #12 #40 #7 luck", "alone"));
    EXPECT_TRUE(importer.getWarningFlag());

    importer.addOrMergeUserWarning("alone again", 5);
    importer.addOrMergeUserWarning("alon", 5);
    EXPECT_THAT(importer.getGenericUserWarnings(), ElementsAre("Bad profile: #12 #40 #7 luck", "alon", "alone again"));
}

TEST(ImportWarnings, AreLeftAtTheFirstUnlessForced) {
    ImporterIFC importer;
    importer.addDeferredIFCWarning("Empty: maybe", 6, false);
    importer.addDeferredIFCWarning("Empty: who knows", 6, false);
    importer.addDeferredIFCWarning("Empty: no depth", 6, true);
    EXPECT_THAT(importer.getGenericUserWarnings(), ElementsAre("Empty: maybe", "Empty: no depth"));
    EXPECT_FALSE(importer.getWarningFlag());
}

// The host shows no longer ones.
TEST_F(ImportFile, WarningsBecomeFailuresOfTheDocument) {
    begin("");
    importer->addUserWarning(AString(999, u'a'));
    importer->addUserWarning(AString(1000, u'b'));
    importer->endImport(false);
    std::vector<AString> texts;
    for (const FailureMessage& failure : document->getFailures()) texts.push_back(failure.getMessageString());
    EXPECT_THAT(texts, ElementsAre(AString(999, u'a'), AString(999, u'b') + " …"));
}

}  // namespace
