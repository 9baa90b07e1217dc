// A new file, for tests that create entities in it.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "IFCFileModelOptions.h"
#include "IFCFileOwner.h"
#include "IFCLabel.h"
#include "IFCMeasureValue.h"
#include "IFCTransaction.h"
#include "IFCValue.h"
#include "host/base/DiagnosticListener.h"
#include "host/base/Exceptions.h"
#include "sdai/store/Status.h"
#include "tests/SourceTree.h"

// GoogleTest constructs the fixture anew for each test, so entities and open transactions don't
// carry over from one test to the next.
class OpenFile : public ::testing::Test {
protected:
    static IFCFileModelOptions ifc2x3() {
        IFCFileModelOptions options;
        options.setSchemaFile(inSourceTree("EDM/IFC2X3_TC1.exp").c_str());
        options.setSchemaName("IFC2x3");
        return options;
    }

    explicit OpenFile(const IFCFileModelOptions& options = ifc2x3()) : file(IFCFileOwner::create(options)) {}
    // This body runs before the member file is destroyed, so a simulated failure that a test has
    // left behind can't affect the closing of the file or the next test.
    ~OpenFile() override { sdai::testing::reset(); }

    // Entities of subtypes count too, unlike in a query with IFCSubtypes::Exclude.
    int count(IFCEntityType type) const { return file->getEDMModel().getEntityCount(type, IFCSubtypes::Include); }

    OwnerReturn<IFCFileOwner> file;
};

// Expects an exception with the given type and message.
#define EXPECT_REFUSED(statement, Exception, text) \
    EXPECT_THAT([&] { statement; },                \
                ::testing::Throws<Exception>(::testing::Property(&Exception::message, AString(text))))
