// Hooks for tests that change the host's environment. Others are declared next to what they change:
// DiagnosticListener, DebugModeScope, setResourceText, AutoName::setInstalledDirectory.
//
//   TestHooks::FailingFiles failing(TestHooks::FileOperation::TempFolder);
//   EXPECT_THROW(FileUtil::AutoCleanTempFolder(), InternalException);
#pragma once

#include "host/base/AString.h"

namespace TestHooks {

enum class FileOperation { CreateDirectory, Remove, TempFolder };

// Makes one kind of file operation fail while it exists.
class FailingFiles {
public:
    explicit FailingFiles(FileOperation operation);
    ~FailingFiles();
    FailingFiles(const FailingFiles&) = delete;
    FailingFiles& operator=(const FailingFiles&) = delete;

private:
    unsigned previous_;
};

bool isFailing(FileOperation operation);

// Provides 16 bytes for a new GUID, or returns false if it has none. FileUtil::createGuid then sets the version
// and the variant. Null restores the system's source.
using GuidSource = bool (*)(unsigned char (&bytes)[16]);
void setGuidSource(GuidSource source);

}    // namespace TestHooks
