#include "host/base/Exceptions.h"

#include <gtest/gtest.h>

#include <vector>

namespace {

struct Session {
    static FunctionId create(const AString&) { return FunctionId::here(); }
    static FunctionId create_(const AString&) { return FunctionId::here(); }
    static FunctionId create_(int) { return FunctionId::here(); }
    static FunctionId createAll_(const AString&) { return FunctionId::here(); }
    static FunctionId create__(const AString&) { return FunctionId::here(); }
    static FunctionId createInLambda_(const AString&) {
        return [] { return FunctionId::here(); }();
    }
    static FunctionId createInLambda(const AString&) { return FunctionId::here(); }

    const std::vector<FunctionId> list(std::map<int, AString>, int (*)(int, int)) const { return {FunctionId::here()}; }
    const std::vector<FunctionId> list_(std::map<int, AString>, int (*)(int, int)) const {
        return {FunctionId::here()};
    }
    const std::vector<FunctionId> list_(std::map<int, AString>, int (*)(int, int)) { return {FunctionId::here()}; }

    template <class Value>
    FunctionId set(Value) {
        return FunctionId::here();
    }
    template <class Value>
    FunctionId set_(Value) {
        return FunctionId::here();
    }
};

struct OtherSession {
    static FunctionId create_(const AString&) { return FunctionId::here(); }
};

}    // namespace

TEST(FunctionId, RecognisesTheImplementationOfAPublicFunction) {
    Session session;
    const Session& readOnly = session;
    const FunctionId create = Session::create("");
    const FunctionId list = readOnly.list({}, nullptr)[0];
    // clang-format off
    struct Case { const char* name; FunctionId thrower; FunctionId publicFunction; bool expected; };
    const Case cases[] = {
        {"the implementation",    Session::create_(""),           create,                      true},
        {"the function itself",   create,                         create,                      false},
        {"another overload",      Session::create_(1),            create,                      false},
        {"a longer name",         Session::createAll_(""),        create,                      false},
        {"two underscores",       Session::create__(""),          create,                      false},
        {"another class",         OtherSession::create_(""),      create,                      false},
        {"a lambda in it",        Session::createInLambda_(""),   Session::createInLambda(""), true},
        {"commas and brackets",   readOnly.list_({}, nullptr)[0], list,                        true},
        {"the writable overload", session.list_({}, nullptr)[0],  list,                        false},
        {"a template",            session.set_(1),                session.set(1),              true},
    };
    // clang-format on
    for (const Case& c : cases) {
        EXPECT_EQ(c.thrower.isImplementationOf(c.publicFunction), c.expected)
            << c.name << ": " << c.thrower.signature() << " for " << c.publicFunction.signature();
    }
    EXPECT_TRUE(list.qualifiedName().ends_with("Session::list")) << list.qualifiedName();
}

TEST(Exceptions, SayWhatHappenedAndWhere) {
    try {
        throw ArgumentNullException(FunctionId::here(), "pElem");
    } catch (const ArgumentException& e) {
        EXPECT_EQ(e.argumentName(), "pElem");
        EXPECT_STREQ(e.getFunctionId().file(), __FILE__);
    }
    try {
        throw InapplicableDataException(FunctionId::here(), "The primitive type is not integer.");
    } catch (const InvalidOperationException& e) {
        EXPECT_TRUE(e.isPassThrough());
        EXPECT_STREQ(e.what(), "The primitive type is not integer.");
    }
    EXPECT_FALSE(InvalidOperationException(FunctionId::here(), "No.").isPassThrough());
}
