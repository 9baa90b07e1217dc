#include "host/base/FileUtil.h"

#include <dirent.h>
#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <charconv>
#include <climits>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <string>

#include "host/base/Exceptions.h"

namespace fs = std::filesystem;

namespace {

fs::path toPath(const AString& text) { return text.toUtf8(); }

// Returns the mark in the names of this process's temporary files. Signal handlers call it, so it allocates nothing.
std::array<char, 32> getTemporaryFileMark() {
    std::array<char, 32> mark{".part-"};
    *std::to_chars(mark.data() + std::strlen(mark.data()), &mark.back(), ::getpid()).ptr = '-';
    return mark;
}

// Calls `action` with the name of each entry in an open folder. Signal handlers call this function and the next, so
// neither allocates memory.
template <class Action>
void forEachEntry(int folderFd, const Action& action) {
    alignas(dirent64) char entries[1024];
    for (ssize_t size = 0; (size = ::getdents64(folderFd, entries, sizeof entries)) > 0;)
        for (ssize_t at = 0; at < size; at += reinterpret_cast<const dirent64*>(entries + at)->d_reclen)
            action(reinterpret_cast<const dirent64*>(entries + at)->d_name);
}

// Deletes a file, or a folder with everything in it.
void removeAll(int parentFd, const char* name) {
    if (::unlinkat(parentFd, name, 0) == 0) return;
    const int folderFd = ::openat(parentFd, name, O_RDONLY | O_DIRECTORY | O_NOFOLLOW | O_CLOEXEC);
    if (folderFd < 0) return;
    forEachEntry(folderFd, [&](const char* entry) {
        const bool isSelfOrParent = std::strcmp(entry, ".") == 0 || std::strcmp(entry, "..") == 0;
        if (!isSelfOrParent) removeAll(folderFd, entry);
    });
    ::close(folderFd);
    ::unlinkat(parentFd, name, AT_REMOVEDIR);
}

}    // namespace

namespace FileUtil {

AString getTempDirectory() {
    std::error_code error;
    return fs::temp_directory_path(error).string();
}

bool fileExists(const AString& path) {
    std::error_code error;
    const fs::file_status status = fs::status(toPath(path), error);
    return fs::exists(status) && !fs::is_directory(status);
}

bool dirExists(const AString& path) {
    std::error_code error;
    return fs::is_directory(toPath(path), error);
}

bool createDirectory(const AString& path) {
    std::error_code error;
    fs::create_directories(toPath(path), error);
    return dirExists(path);
}

bool removeFile(const AString& path) {
    std::error_code error;
    return fs::remove(toPath(path), error);
}

AString directoryFromFile(const AString& path) {
    const std::size_t slash = path.rfind(u'/');
    if (slash == AString::npos) return {};
    return path.left(slash == 0 ? 1 : slash);
}

AString joinPath(const AString& folder, const AString& name) {
    return folder.empty() || folder.endsWith("/") ? folder + name : folder + "/" + name;
}

PathParts Split(const AString& path) {
    const std::size_t slash = path.rfind(u'/');
    const std::size_t start = slash == AString::npos ? 0 : slash + 1;
    // A leading dot marks a hidden file, not an extension.
    const std::size_t dot = path.rfind(u'.');
    const std::size_t end = dot == AString::npos || dot <= start ? path.size() : dot;
    return {{}, path.left(start), path.mid(start, end - start), path.mid(end)};
}

AutoCleanTempFolder::AutoCleanTempFolder(const AString& parent) {
    std::string path = joinPath(parent, "quorbin").toUtf8() + getTemporaryFileMark().data() + "XXXXXX";
    if (::mkdtemp(path.data())) folderFd_ = ::open(path.c_str(), O_PATH | O_DIRECTORY | O_CLOEXEC);
    if (folderFd_ < 0) throw InternalException(FunctionId::here());
    path_ = path;
}

AutoCleanTempFolder::~AutoCleanTempFolder() {
    std::error_code ignored;
    if (!isKept_) fs::remove_all(toPath(path_), ignored);
    ::close(folderFd_);
}

void removeTemporaries() {
    const auto mark = getTemporaryFileMark();
    const int openFiles = ::open("/proc/self/fd", O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    forEachEntry(openFiles, [&](const char* openFile) {
        char path[PATH_MAX] = {};
        if (::readlinkat(openFiles, openFile, path, sizeof path - 1) > 0 && std::strstr(path, mark.data()))
            removeAll(AT_FDCWD, path);
    });
    ::close(openFiles);
}

}    // namespace FileUtil
