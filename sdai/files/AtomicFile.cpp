#include "sdai/files/AtomicFile.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <filesystem>
#include <system_error>
#include <utility>

namespace sdai {
namespace {

// Follows symbolic links, also to a file that doesn't exist yet.
std::string resolveLinks(std::filesystem::path name) {
    constexpr int kMaxLinks = 40;    // as in Linux, because links can form a loop
    std::error_code error;
    for (int i = 0; i < kMaxLinks && std::filesystem::is_symlink(name, error); ++i)
        name = name.parent_path() / std::filesystem::read_symlink(name, error);
    return name;
}

// Creates a temporary file next to the target, because a rename can't cross file systems. Its name begins with the
// target's (shortened if necessary, because names are limited to 255 bytes), so that users recognise a file left over
// from a power cut. The process id lets FileUtil::removeTemporaries find it if the process is interrupted.
int createFileBeside(const std::string& target, std::string& createdPath) {
    constexpr std::size_t kLongestName = 200;
    const std::size_t nameStart = target.rfind('/') + 1;    // 0 when there is no slash
    const std::string stem = target.substr(0, nameStart + kLongestName) + ".part-" + std::to_string(::getpid());
    for (int attempt = 0; attempt < 1000; ++attempt) {
        createdPath = stem + '-' + std::to_string(attempt);
        const int file = ::open(createdPath.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
        if (file >= 0 || errno != EEXIST) return file;
    }
    return -1;
}

}    // namespace

AtomicFile::AtomicFile(const std::string& target) : target_(resolveLinks(target)), error_(openTemporary()) {}

int AtomicFile::openTemporary() {
    struct stat old {};
    const bool exists = ::stat(target_.c_str(), &old) == 0;
    if (exists && !S_ISREG(old.st_mode)) return S_ISDIR(old.st_mode) ? EISDIR : EINVAL;
    // A rename only needs write access to the folder, and would replace a write-protected file.
    if (exists && ::access(target_.c_str(), W_OK) != 0) return errno;

    std::string createdPath;
    file_ = createFileBeside(target_, createdPath);
    if (file_ < 0) return errno;
    temporary_ = std::move(createdPath);
    if (!exists) return 0;
    // In a shared folder, the group is what lets others write the file. Only root can change the owner.
    [[maybe_unused]] const bool hasSameGroup =
        ::fchown(file_, old.st_uid, old.st_gid) == 0 || ::fchown(file_, -1, old.st_gid) == 0;
    return ::fchmod(file_, old.st_mode & 07777) != 0 ? errno : 0;
}

AtomicFile::~AtomicFile() {
    if (file_ >= 0) ::close(file_);
    if (!temporary_.empty()) ::unlink(temporary_.c_str());
}

bool AtomicFile::write(std::string_view bytes) {
    while (!bytes.empty() && error_ == 0) {
        const ssize_t written = ::write(file_, bytes.data(), bytes.size());
        if (written < 0 && errno == EINTR) continue;
        if (written <= 0) return fail(written < 0 ? errno : EIO);
        bytes.remove_prefix(static_cast<std::size_t>(written));
    }
    return error_ == 0;
}

// Doesn't call fsync, which would make every export wait for the disk. ext4 and btrfs write a file out before a rename
// replaces another one by it, so a power cut leaves either the old file or the new one.
bool AtomicFile::commit() {
    if (error_ != 0) return false;
    if (temporary_.empty()) return fail(EBADF);    // already committed
    // Close the file first: some network file systems only report a full disk then, and some shared folders can't
    // rename open files. A descriptor of its path stays open, through which FileUtil::removeTemporaries finds the file.
    const int pathDescriptor = ::open(temporary_.c_str(), O_PATH | O_CLOEXEC);
    if (::close(std::exchange(file_, pathDescriptor)) != 0) return fail(errno);
    if (::rename(temporary_.c_str(), target_.c_str()) != 0) return fail(errno);
    temporary_.clear();
    return true;
}

std::string AtomicFile::problem() const {
    return error_ == 0 ? std::string() : std::generic_category().message(error_);
}

bool AtomicFile::fail(int code) {
    if (error_ == 0) error_ = code;
    return false;
}

}    // namespace sdai
