#include "module/import/session/ImportWarnings.h"

#include "tests/module/import/ImportFile.h"

namespace {

using ::testing::ElementsAre;

TEST(ImportWarnings, MergeTextsThatDifferOnlyAtTheEnd) {
    ImportWarnings warnings;
    for (const char* wall : {" #12", " #40", " #7", " #12"}) warnings.addOrAppendUserWarning("Bad profile:", wall);
    warnings.addOrAppendUserWarning("Bad", " luck");    // added to the first warning with this beginning
    warnings.addOrAppendUserWarning("", "alone");
    EXPECT_THAT(warnings.getTexts(), ElementsAre("Bad profile: #12 #40 #7 luck", "alone"));

    warnings.addOrMergeUserWarning("alone again", 5);
    warnings.addOrMergeUserWarning("alon", 5);
    EXPECT_THAT(warnings.getTexts(), ElementsAre("Bad profile: #12 #40 #7 luck", "alon", "alone again"));
}

TEST(ImportWarnings, KeepOnlyTheFirstUnlessForced) {
    ImportWarnings warnings;
    warnings.addDeferredIFCWarning("Empty: maybe", 6, false);
    warnings.addDeferredIFCWarning("Empty: who knows", 6, false);
    warnings.addDeferredIFCWarning("Empty: no depth", 6, true);
    EXPECT_THAT(warnings.getTexts(), ElementsAre("Empty: maybe", "Empty: no depth"));
}

// Warnings of more than 999 characters are shortened.
TEST_F(ImportFile, WarningsBecomeFailuresOfTheDocument) {
    begin("");
    importer->addUserWarning(AString(999, u'a'));
    importer->addUserWarning(AString(1000, u'b'));
    importer->endImport(false);
    std::vector<AString> texts;
    for (const FailureMessage& failure : document->getFailures()) texts.push_back(failure.getMessageString());
    EXPECT_THAT(texts, ElementsAre(AString(999, u'a'), AString(999, u'b') + " …"));
}

}    // namespace
