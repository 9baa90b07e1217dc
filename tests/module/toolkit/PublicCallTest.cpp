/*
 * A public function runs its body through publicCall, which decides what a caller gets to see of
 * an exception. Exceptions of the function's own body pass unchanged, while most errors from
 * functions further down become an InternalException, because the caller didn't cause them
 * directly. The small class below provides one public function per situation, and the tests call
 * these and look at the type that arrives.
 */
#include "module/toolkit/PublicCall.h"

#include <gtest/gtest.h>

namespace {

// Stands for a class of the public interface. Most of its functions throw an exception, either directly or in an inner
// call.
struct Service {
    template <class Exception>
    static void innerFunction() {
        // FunctionId::here() records the function that throws, so the exception names
        // innerFunction and not the public function that called it.
        throw Exception(FunctionId::here(), "innerFunction");
    }

    void fail() {
        publicCall([&] { fail_(); });
    }
    // Has the name of the public function plus an underscore, and its exceptions count as the
    // public function's own.
    void fail_() { throw InvalidOperationException(FunctionId::here(), "failed"); }

    void refuseArgument() {
        publicCall([&] { refuseArgument_(); });
    }
    void refuseArgument_() { throw ArgumentException(FunctionId::here(), "width", "refused"); }

    void failInInnerFunction() {
        publicCall([&] { innerFunction<InvalidOperationException>(); });
    }
    // Thrown in the same inner function as the others, but this type must reach the caller
    // unchanged.
    void failWithInapplicableData() {
        publicCall([&] { innerFunction<InapplicableDataException>(); });
    }
    void failWithNullArgument() {
        publicCall([&] { innerFunction<ArgumentNullException>(); });
    }
    void runOutOfMemory() {
        publicCall([&] { throw std::bad_alloc(); });
    }
    int returnFive() {
        return publicCall([] { return 5; });
    }
};

TEST(PublicCalls, PassOnTheirOwnExceptions) {
    EXPECT_THROW(Service().fail(), InvalidOperationException);
    EXPECT_THROW(Service().refuseArgument(), ArgumentException);
    EXPECT_THROW(Service().failWithInapplicableData(), InapplicableDataException);
    EXPECT_THROW(Service().runOutOfMemory(), std::bad_alloc);
    EXPECT_EQ(Service().returnFive(), 5);
}

TEST(PublicCalls, ReportErrorsOfInnerCallsAsInternal) {
    EXPECT_THROW(Service().failWithNullArgument(), InternalException);
    try {
        Service().failInInnerFunction();
        FAIL();
    } catch (const InternalException& e) {
        // The conversion keeps the place of the original error, so an internal error can still be
        // traced to innerFunction.
        EXPECT_NE(std::string(e.getFunctionId().signature()).find("innerFunction"), std::string::npos);
    }
}

TEST(PublicCalls, CheckArgumentsAndTransactions) {
    int argument = 0;
    // Valid input must not throw. There is nothing to compare, as an exception would fail the
    // test.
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
