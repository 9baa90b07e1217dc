/*
 * Checks that setElementComments() writes the comments parameter that fits an element or a type,
 * replaces earlier comments, and ignores an empty text.
 */
#include "module/import/creation/ElementTexts.h"

#include "host/document/model/BuiltInParameters.h"
#include "tests/module/common/ParameterDocument.h"

namespace {

struct ElementTexts : ::testing::Test, ParameterDocument {};

TEST_F(ElementTexts, EmptyCommentsChangeNothing) {
    // With no comments there yet, an empty text must not even add an empty parameter value.
    setElementComments(thing, "");
    EXPECT_FALSE(thing.getParameterValue(ALL_MODEL_INSTANCE_COMMENTS));
    // The empty text comes last, so the second text has to survive it.
    for (const AString comments : {"Imported", "Imported again", ""}) {
        setElementComments(thing, comments);
        setElementComments(type, comments);
    }
    EXPECT_EQ(thing.getParameterValue(ALL_MODEL_INSTANCE_COMMENTS)->asString(), "Imported again");
    EXPECT_EQ(type.getParameterValue(ALL_MODEL_TYPE_COMMENTS)->asString(), "Imported again");
}

}    // namespace
