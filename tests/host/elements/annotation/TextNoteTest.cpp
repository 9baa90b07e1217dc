/*
 * Sets the style of a text type through its parameters and checks that undoing restores the
 * default style.
 */
#include <gmock/gmock.h>

#include "host/document/model/BuiltInParameters.h"
#include "host/document/model/Transaction.h"
#include "host/elements/annotation/TextNote.h"

TEST(TextNoteAttributes, ExposeTheirStyleAsParameters) {
    ADocument document;
    TextNoteAttributes& type = document.add(std::make_unique<TextNoteAttributes>("Small"));
    {
        Transaction transaction(document);
        EXPECT_EQ(type.setParameterValue(TEXT_FONT, StringParameterValue("Courier")), 0);
        EXPECT_EQ(type.setParameterValue(TEXT_SIZE, DoubleParameterValue(0.01)), 0);
        EXPECT_EQ(type.setParameterValue(LINE_PEN, IntegerParameterValue(4)), 0);
        EXPECT_EQ(type.setParameterValue(LINE_COLOR, IntegerParameterValue(0x0000ff)), 0);
        // The refused size must leave the 0.01 from above in place, as the next check shows. The
        // colour 0x0000ff is pure red, since red is in the lowest byte.
        EXPECT_NE(type.setParameterValue(TEXT_SIZE, DoubleParameterValue(-1)), 0);
        EXPECT_EQ(type.getStyle(), (TextStyle{"Courier", 0.01, 4, packColor(255, 0, 0)}));
        EXPECT_EQ(type.getParameterValue(TEXT_SIZE), ParameterValue(0.01));
    }
    EXPECT_EQ(type.getStyle(), TextStyle());
}
