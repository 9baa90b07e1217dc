#include "module/toolkit/qelcore/QelFile.h"

#include <utility>

#include <sys/stat.h>

#include "module/toolkit/qelcore/QelExceptions.h"

namespace QelCore {

QelFile::~QelFile() = default;

// --- operations that a descriptor may lack ---------------------------------------------------------------------------

QelFileDescriptor::~QelFileDescriptor() = default;

std::size_t QelFileDescriptor::read(void*, std::size_t) {
    throw QelNotImplementedException("Read operation not implemented for this descriptor");
}
std::int64_t QelFileDescriptor::seek(QelOrigin, std::int64_t) {
    throw QelNotImplementedException("Seek operation not implemented for this descriptor");
}
std::size_t QelFileDescriptor::write(const void*, std::size_t) {
    throw QelNotImplementedException("Write operation not implemented for this descriptor");
}
void QelFileDescriptor::flush() {
    throw QelNotImplementedException("Flush operation not implemented for this descriptor");
}

// --- files on disk ---------------------------------------------------------------------------------------------------

QelStreamFileDescriptor::~QelStreamFileDescriptor() { close(); }

void QelStreamFileDescriptor::open() {
    if (stream_) throw QelIOException("File already open");
    std::FILE* stream = std::fopen(file().getPath().toUtf8().c_str(), mode_.toUtf8().c_str());
    if (!stream) throw QelIOException("Failed to open file");
    struct stat status;
    // Folders can be opened, too, and would only fail at the first read.
    if (fstat(fileno(stream), &status) != 0 || S_ISDIR(status.st_mode)) {
        std::fclose(stream);
        throw QelIOException("Failed to stat file");
    }
    stream_ = stream;
    size_ = static_cast<std::uint64_t>(status.st_size);
}

int QelStreamFileDescriptor::close() {
    std::FILE* stream = std::exchange(stream_, nullptr);
    size_ = 0;
    return stream ? std::fclose(stream) : 0;
}

std::FILE* QelStreamFileDescriptor::stream() {
    if (!stream_) open();
    return stream_;
}

std::uint64_t QelStreamFileDescriptor::size() {
    stream();
    return size_;
}

std::size_t QelStreamFileDescriptor::read(void* buffer, std::size_t size) {
    const std::size_t length = std::fread(buffer, 1, size, stream());
    if (length < size && std::ferror(stream_)) throw QelIOException("File read error");
    return length;
}

std::int64_t QelStreamFileDescriptor::seek(QelOrigin origin, std::int64_t offset) {
    const std::int64_t oldPosition = ftello(stream());
    if (fseeko(stream_, offset, static_cast<int>(origin)) != 0) throw QelIOException("Failed to seek");
    return oldPosition;
}

std::size_t QelStreamFileDescriptor::write(const void* buffer, std::size_t size) {
    const std::size_t length = std::fwrite(buffer, 1, size, stream());
    if (length < size) throw QelIOException("File write error");
    return length;
}

void QelStreamFileDescriptor::flush() {
    if (std::fflush(stream()) != 0) throw QelIOException("File flush error");
}

}    // namespace QelCore
