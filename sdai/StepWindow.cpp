#include "sdai/StepWindow.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>

namespace sdai {

StepFile::StepFile(const std::string& name) : file_(::open(name.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK)) {
    struct stat about {};
    if (file_ >= 0 && ::fstat(file_, &about) == 0 && S_ISREG(about.st_mode)) {
        size_ = static_cast<std::uint64_t>(about.st_size);
    }
}

StepFile::~StepFile() {
    if (file_ >= 0) ::close(file_);
}

std::size_t StepFile::read(std::uint64_t offset, char* buffer, std::size_t bytes) const {
    std::size_t done = 0;
    while (done < bytes) {
        const ssize_t got = ::pread(file_, buffer + done, bytes - done, static_cast<off_t>(offset + done));
        if (got < 0 && errno == EINTR) continue;
        if (got <= 0) break;
        done += static_cast<std::size_t>(got);
    }
    return done;
}

void StepWindow::show(std::uint64_t offset, std::size_t bytes) {
    size_ = 0;
    offset_ = offset;
    fill(bytes);
}

bool StepWindow::extend(std::size_t limit) {
    if (reachesEnd_ || size_ >= limit) return false;
    return fill(std::max<std::size_t>(size_, 4096)) != 0;
}

// The file may grow or shrink meanwhile: no more is read than there was at first, and it ends where nothing comes.
std::size_t StepWindow::fill(std::size_t bytes) {
    const std::uint64_t next = offset_ + size_;
    bytes = std::min<std::uint64_t>(bytes, file_.size() - std::min(next, file_.size()));
    reserve(size_ + bytes);
    const std::size_t got = file_.read(next, text_.get() + size_, bytes);
    size_ += got;
    std::memset(text_.get() + size_, 0, StepLexer::kPadding);
    reachesEnd_ = got < bytes || next + got >= file_.size();
    return got;
}

void StepWindow::reserve(std::size_t bytes) {
    if (text_ && bytes <= capacity_) return;
    std::unique_ptr<char[]> text(new char[bytes + StepLexer::kPadding]);    // not cleared
    if (size_) std::memcpy(text.get(), text_.get(), size_);
    text_ = std::move(text);
    capacity_ = bytes;
}

}  // namespace sdai
