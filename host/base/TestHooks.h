// Hooks with which tests change the host's environment. Other hooks are declared next to what they change:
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

// Provides 16 bytes for a new GUID, in which FileUtil::createGuid then sets the version and the variant. Returns false
// on failure.
using GuidSource = bool (*)(unsigned char (&bytes)[16]);
// Null restores the system's source.
void setGuidSource(GuidSource source);

}    // namespace TestHooks
