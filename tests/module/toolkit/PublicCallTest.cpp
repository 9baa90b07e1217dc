#include "module/toolkit/PublicCall.h"

#include <gtest/gtest.h>

namespace {

// Public functions that fail in their own implementation, or in a function that it calls.
struct Service {
    template <class Exception>
    static void deeper() {
        throw Exception(FunctionId::here(), "deeper");
    }

    void own() {
        publicCall([&] { own_(); });
    }
    void own_() { throw InvalidOperationException(FunctionId::here(), "own"); }

    void argument() {
        publicCall([&] { argument_(); });
    }
    void argument_() { throw ArgumentException(FunctionId::here(), "width", "own"); }

    void foreign() {
        publicCall([&] { deeper<InvalidOperationException>(); });
    }
    void kind() {
        publicCall([&] { deeper<InapplicableDataException>(); });
    }
    void null() {
        publicCall([&] { deeper<ArgumentNullException>(); });
    }
    void other() {
        publicCall([&] { throw std::bad_alloc(); });
    }
    int result() {
        return publicCall([] { return 5; });
    }
};

TEST(PublicCalls, PassOnTheirOwnExceptions) {
    EXPECT_THROW(Service().own(), InvalidOperationException);
    EXPECT_THROW(Service().argument(), ArgumentException);
    EXPECT_THROW(Service().kind(), InapplicableDataException);
    EXPECT_THROW(Service().other(), std::bad_alloc);
    EXPECT_EQ(Service().result(), 5);
}

TEST(PublicCalls, ReportErrorsOfInnerCallsAsInternal) {
    EXPECT_THROW(Service().null(), InternalException);
    try {
        Service().foreign();
        FAIL();
    } catch (const InternalException& e) {
        EXPECT_NE(std::string(e.getFunctionId().signature()).find("deeper"), std::string::npos);
    }
}

TEST(PublicCalls, CheckArgumentsAndTransactions) {
    int argument = 0;
    requireArgument(&argument, "pElem");
    requireTransaction(true);
    EXPECT_THROW(requireArgument(nullptr, "pElem"), ArgumentNullException);
    try {
        requireTransaction(false);
        FAIL();
    } catch (const InvalidOperationException& e) {
        EXPECT_EQ(e.message(), "A transaction is required for this operation.");
    }
}

}    // namespace
