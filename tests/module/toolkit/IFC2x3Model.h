// An open IFC2x3 model without a file owner, for tests of entities and values. Each test must release all texts and
// iterators of the toolkit.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "EDMModel.h"
#include "host/base/DiagnosticListener.h"
#include "host/base/FileUtil.h"
#include "module/toolkit/Session.h"
#include "module/toolkit/ToolkitErrors.h"
#include "sdai/store/Status.h"
#include "tests/SourceTree.h"

class IFC2x3Model : public ::testing::Test {
protected:
    IFC2x3Model() {
        openEDMSession(folder.getPath(), {AString(inSourceTree("EDM/IFC2X3_TC1.exp").c_str()), AString("IFC2x3")},
                       8192);
        setCurrentSchemaName("IFC2x3");
        model = createEDMModel("IFC2x3", "zqk");
    }
    ~IFC2x3Model() override {
        EXPECT_EQ(sdai::testing::unreleasedBlocks(), 0);
        EXPECT_EQ(sdai::testing::countOpenIterators(), 0);
        sdai::testing::reset();
        closeEDMDatabase();
    }

    IFCAnyHandle create(const char* entity) {
        const SdaiInstance instance = sdaiCreateInstanceBN(model.id(), entity);
        EXPECT_EQ(sdaiErrorQuery(), sdaiOK) << entity;
        return IFCAnyHandle(instance);
    }

    // Returns the warnings since the last call, and forgets them.
    std::vector<AString> takeWarnings() {
        const std::vector<AString> texts = recorder.texts(Diagnostic::Warning);
        recorder.clear();
        return texts;
    }

    FileUtil::AutoCleanTempFolder folder;
    EDMModel model;
    DiagnosticRecorder recorder;
};
