// Hooks with which tests change the host's environment. Others are declared next to what they change, such as
// DebugModeScope, setResourceText and AutoName::setInstalledDirectory.
#pragma once

namespace TestHooks {

// Provides 16 bytes for a new GUID, in which FileUtil::createGuid then sets the version and the variant. Returns false
// on failure.
using GuidSource = bool (*)(unsigned char (&bytes)[16]);
// Null restores the system's source.
void setGuidSource(GuidSource source);

}    // namespace TestHooks
