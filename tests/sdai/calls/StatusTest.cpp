#include "sdai/store/Status.h"

#include <gtest/gtest.h>

#include <new>
#include <stdexcept>

namespace sdai {
namespace {

TEST(Status, EveryCodeHasATextOfItsOwn) {
    std::set<std::string> texts;
    const int codes[] = {sdaiNoSuchType, sdaiNoSuchInstance, sdaiNoSuchAttribute, sdaiValueUnset, sdaiOutOfStore};
    for (int code : codes) EXPECT_TRUE(texts.insert(edmiGetErrorText(code)).second) << code;
    for (int code = kNotOpen; code <= kInternalFault; ++code)
        EXPECT_TRUE(texts.insert(edmiGetErrorText(code)).second) << code;
    EXPECT_FALSE(texts.contains(edmiGetErrorText(-1)));
}

TEST(Status, NoExceptionLeavesACall) {
    EXPECT_EQ(call("x", 7, []() -> int { throw std::bad_alloc(); }), 7);
    EXPECT_EQ(sdaiErrorQuery(), sdaiOutOfStore);
    call("x", [] { throw std::runtime_error(""); });
    EXPECT_EQ(sdaiErrorQuery(), kInternalFault);
    EXPECT_EQ(call("x", 7, [] { return 8; }), 8);
    EXPECT_EQ(sdaiErrorQuery(), sdaiOK);
}

TEST(Status, TestsCanSimulateFailuresAndCountCalls) {
    testing::reset();
    testing::failCall("edmiFree", 2, sdaiNoSuchInstance);
    testing::failCall("edmiFree", 3, sdaiOutOfStore);
    for (int expected : {int{sdaiOK}, int{sdaiNoSuchInstance}, int{sdaiOutOfStore}, int{sdaiOK}}) {
        edmiFree(nullptr);
        EXPECT_EQ(sdaiErrorQuery(), expected);
        EXPECT_EQ(sdaiErrorQuery(), expected) << "reading the status must not clear it";
    }
    EXPECT_EQ(testing::callsSinceReset("edmiFree"), 4);
    EXPECT_EQ(testing::callsSinceReset(), 4);
    testing::reset();
    EXPECT_EQ(testing::callsSinceReset(), 0);
}

TEST(Status, CountsTextsThatAreNotYetFreed) {
    const int before = testing::unreleasedBlocks();
    char* text = copyForCaller("Wand");
    EXPECT_STREQ(text, "Wand");
    EXPECT_EQ(testing::unreleasedBlocks(), before + 1);
    edmiFree(text);
    edmiFree(nullptr);
    EXPECT_EQ(testing::unreleasedBlocks(), before);
}

}    // namespace
}    // namespace sdai
