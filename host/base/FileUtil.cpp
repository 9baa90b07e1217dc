#include "host/base/FileUtil.h"

#include <dirent.h>
#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <string>

#include "host/base/Exceptions.h"
#include "host/base/TempFolders.h"
#include "host/base/TestHooks.h"

namespace fs = std::filesystem;
using TestHooks::FileOperation;
using TestHooks::isFailing;

namespace {

fs::path toPath(const AString& text) { return text.toUtf8(); }

// The temporary folders that go with this process. A signal handler may look at them at any moment.
std::array<std::atomic<char*>, 16> tempFolders;

void rememberTempFolder(const std::string& path) {
    const auto place = std::ranges::find_if(tempFolders, [](const auto& known) { return !known; });
    if (place != tempFolders.end()) *place = ::strdup(path.c_str());
}
void forgetTempFolder(const std::string& path) {
    for (std::atomic<char*>& known : tempFolders)
        if (known && path == known.load()) std::free(known.exchange(nullptr));
}

// With all that is in it, by calls of the system alone.
void removeFolder(int parent, const char* name) {
    const int folder = ::openat(parent, name, O_RDONLY | O_DIRECTORY | O_NOFOLLOW | O_CLOEXEC);
    if (folder < 0) return;
    alignas(dirent64) char entries[1024];
    for (ssize_t size = 0; (size = ::getdents64(folder, entries, sizeof entries)) > 0;) {
        for (ssize_t at = 0; at < size; at += reinterpret_cast<const dirent64*>(entries + at)->d_reclen) {
            const char* const entry = reinterpret_cast<const dirent64*>(entries + at)->d_name;
            const bool isSelfOrParent = std::strcmp(entry, ".") == 0 || std::strcmp(entry, "..") == 0;
            if (!isSelfOrParent && ::unlinkat(folder, entry, 0)) removeFolder(folder, entry);
        }
    }
    ::close(folder);
    ::unlinkat(parent, name, AT_REMOVEDIR);
}

}  // namespace

namespace FileUtil {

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
    if (isFailing(FileOperation::CreateDirectory)) return false;
    std::error_code error;
    fs::create_directories(toPath(path), error);
    return dirExists(path);
}

bool removeFile(const AString& path) {
    if (isFailing(FileOperation::Remove)) return false;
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
    // A dot at the beginning hides a file; it begins no extension.
    const std::size_t dot = path.rfind(u'.');
    const std::size_t end = dot == AString::npos || dot <= start ? path.size() : dot;
    return {{}, path.left(start), path.mid(start, end - start), path.mid(end)};
}

AutoCleanTempFolder::AutoCleanTempFolder() {
    std::error_code error;
    std::string name = (fs::temp_directory_path(error) / "quorbin-XXXXXX").string();
    if (isFailing(FileOperation::TempFolder) || !::mkdtemp(name.data())) throw InternalException(FunctionId::here());
    path_ = name;
    rememberTempFolder(name);
}

AutoCleanTempFolder::~AutoCleanTempFolder() {
    std::error_code ignored;
    if (!isKept_) fs::remove_all(toPath(path_), ignored);
    forgetTempFolder(path_.toUtf8());
}

void removeTempFolders() {
    for (const std::atomic<char*>& known : tempFolders)
        if (const char* const path = known) removeFolder(AT_FDCWD, path);
}

CurrentDirectoryScope::CurrentDirectoryScope(const AString& folder) {
    if (isFailing(FileOperation::SetCurrentDirectory)) return;
    const int current = ::open(".", O_PATH | O_DIRECTORY | O_CLOEXEC);
    if (current < 0) return;
    if (::chdir(folder.toUtf8().c_str()) == 0) previous_ = current;
    else ::close(current);
}

CurrentDirectoryScope::~CurrentDirectoryScope() {
    if (!isSet()) return;
    // It can only fail when the folder has been taken away meanwhile, and then there is none to return to.
    [[maybe_unused]] const int result = ::fchdir(previous_);
    ::close(previous_);
}

}  // namespace FileUtil
