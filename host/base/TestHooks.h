// Hooks with which tests change the host's environment. Other hooks are declared next to what they change:
// DiagnosticListener, DebugModeScope, setResourceText, AutoName::setInstalledDirectory.
//
//   TestHooks::FailingFileOperation failing(TestHooks::FileOperation::CreateTempFolder);
//   EXPECT_THROW(FileUtil::AutoCleanTempFolder(), InternalException);
#pragma once

#include "host/base/AString.h"

namespace TestHooks {

enum class FileOperation { CreateDirectory, Remove, CreateTempFolder };

// Makes one kind of file operation fail while it exists.
class FailingFileOperation {
public:
    explicit FailingFileOperation(FileOperation operation);
    ~FailingFileOperation();
    FailingFileOperation(const FailingFileOperation&) = delete;
    FailingFileOperation& operator=(const FailingFileOperation&) = delete;

private:
    unsigned previousFailingOperations_;
};

bool isFailing(FileOperation operation);

// Provides 16 bytes for a new GUID, in which FileUtil::createGuid then sets the version and the variant. Returns false
// on failure.
using GuidSource = bool (*)(unsigned char (&bytes)[16]);
// Null restores the system's source.
void setGuidSource(GuidSource source);

}    // namespace TestHooks
