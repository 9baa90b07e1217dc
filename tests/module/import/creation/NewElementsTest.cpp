#include "host/document/model/BuiltInParameters.h"
#include "module/import/creation/NewElements.h"

#include "tests/module/common/ParameterDocument.h"

namespace {

struct NewElements : ::testing::Test, ParameterDocument {};

TEST_F(NewElements, KeepTheirComments) {
    const ElementId element = addElementToDocument(document, std::make_unique<Thing>(), "Imported");
    const ElementId elementType = addElementToDocument(document, std::make_unique<ThingType>(), "Imported");
    const ElementId silent = addElementToDocument(document, std::make_unique<Thing>(), "");
    EXPECT_EQ(document.getElement(element)->getParameterValue(ALL_MODEL_INSTANCE_COMMENTS)->asString(), "Imported");
    EXPECT_EQ(document.getElement(elementType)->getParameterValue(ALL_MODEL_TYPE_COMMENTS)->asString(), "Imported");
    EXPECT_FALSE(document.getElement(silent)->getParameterValue(ALL_MODEL_INSTANCE_COMMENTS));

    setElementComments(*document.getElement(element), "Imported again");
    setElementComments(*document.getElement(element), "");
    EXPECT_EQ(document.getElement(element)->getParameterValue(ALL_MODEL_INSTANCE_COMMENTS)->asString(),
              "Imported again");
}

}    // namespace
