#include <sys/random.h>

#include "host/base/Exceptions.h"
#include "host/base/FileUtil.h"
#include "host/base/TestHooks.h"

namespace {

bool readSystemSource(unsigned char (&bytes)[16]) { return getrandom(bytes, sizeof bytes, 0) == sizeof bytes; }

constinit TestHooks::GuidSource source = &readSystemSource;

}  // namespace

void TestHooks::setGuidSource(GuidSource newSource) { source = newSource ? newSource : &readSystemSource; }

bool FileUtil::createGuid(unsigned char (&bytes)[16]) {
    if (!source(bytes)) return false;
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
