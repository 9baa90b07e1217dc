#include <sys/random.h>

#include <algorithm>

#include "host/base/Exceptions.h"
#include "host/base/FileUtil.h"
#include "host/base/TestHooks.h"

namespace {

// Fetches bytes for sixteen GUIDs at once, because the system call is slow. Requests for up to 256 bytes are never
// answered in part.
bool readRandomBytes(unsigned char (&bytes)[16]) {
    thread_local unsigned char randomBytes[256];
    thread_local std::size_t next = sizeof randomBytes;
    if (next == sizeof randomBytes) {
        if (getrandom(randomBytes, sizeof randomBytes, 0) != sizeof randomBytes) return false;
        next = 0;
    }
    std::copy_n(randomBytes + next, sizeof bytes, bytes);
    next += sizeof bytes;
    return true;
}

constinit TestHooks::GuidSource guidSource = &readRandomBytes;

}    // namespace

void TestHooks::setGuidSource(GuidSource newSource) { guidSource = newSource ? newSource : &readRandomBytes; }

bool FileUtil::createGuid(unsigned char (&bytes)[16]) {
    if (!guidSource(bytes)) return false;
    bytes[6] = (bytes[6] & 0x0F) | 0x40;    // version 4: random
    bytes[8] = (bytes[8] & 0x3F) | 0x80;
    return true;
}

AString FileUtil::getGUIDString() {
    unsigned char bytes[16];
    if (!createGuid(bytes)) throw InternalException(FunctionId::here());
    AString text;
    for (int i = 0; i < 16; ++i) {
        if (i == 4 || i == 6 || i == 8 || i == 10) text += u'-';
        text += AString::format("%02X", bytes[i]);
    }
    return text;
}
