#include "module/toolkit/ZipStreams.h"

#include <memory>

#include "host/base/Diagnostics.h"
#include "module/toolkit/qelcore/QelExceptions.h"
#include "module/toolkit/qelcore/QelInputStream.h"

using namespace QelCore;

namespace {

// A stream is used either for writing or for reading.
struct ZipStream {
    std::unique_ptr<QelStreamFileDescriptor> target;
    QelFileInputStream source;
    bool failed = false;

    std::int64_t seek(QelOrigin origin, std::int64_t offset) {
        return target ? target->seek(origin, offset) : source.seek(origin, offset);
    }
};

template <class Result, class Operation>
Result runGuarded(Result onFailure, const Operation& operation) {
    try {
        return operation();
    } catch (const std::exception& e) {
        dbgWarn("IFC: %s", e.what());
        return onFailure;
    }
}

template <class Result, class Operation>
Result runGuarded(void* stream, Result onFailure, const Operation& operation) {
    ZipStream& zip = *static_cast<ZipStream*>(stream);
    zip.failed = true;
    return runGuarded(onFailure, [&] {
        const Result result = operation(zip);
        zip.failed = false;
        return result;
    });
}

void* open(void*, const void* path, int mode) {
    return runGuarded<void*>(nullptr, [&] {
        const bool isForWriting = mode & ZLIB_FILEFUNC_MODE_CREATE;
        const QelFile file(*static_cast<const AString*>(path));
        auto descriptor = std::make_unique<QelStreamFileDescriptor>(file, isForWriting ? "wb" : "rb");
        descriptor->open();
        auto stream = std::make_unique<ZipStream>();
        if (isForWriting) stream->target = std::move(descriptor);
        else stream->source.attach(descriptor.release(), true);
        return stream.release();
    });
}

uLong read(void*, void* stream, void* buffer, uLong size) {
    return runGuarded<uLong>(stream, 0, [&](ZipStream& zip) { return zip.source.read(buffer, size); });
}

uLong write(void*, void* stream, const void* buffer, uLong size) {
    return runGuarded<uLong>(stream, 0, [&](ZipStream& zip) { return zip.target->write(buffer, size); });
}

ZPOS64_T tell(void*, void* stream) {
    return runGuarded<ZPOS64_T>(stream, -1, [](ZipStream& zip) { return zip.seek(QelOrigin::Current, 0); });
}

long seek(void*, void* stream, ZPOS64_T offset, int origin) {
    return runGuarded<long>(stream, -1, [&](ZipStream& zip) {
        zip.seek(static_cast<QelOrigin>(origin), static_cast<std::int64_t>(offset));
        return 0;
    });
}

int close(void*, void* stream) {
    const std::unique_ptr<ZipStream> zip(static_cast<ZipStream*>(stream));
    return zip->target ? zip->target->close() : 0;
}

int hasFailed(void*, void* stream) { return static_cast<ZipStream*>(stream)->failed; }

}    // namespace

zlib_filefunc64_def getZipFileFunctions() { return {open, read, write, tell, seek, close, hasFailed, nullptr}; }
