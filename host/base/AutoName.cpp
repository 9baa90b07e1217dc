#include "host/base/AutoName.h"

#include <cstdlib>
#include <filesystem>

namespace {

AString& chosenFolder() {
    static AString folder;
    return folder;
}

std::string findInstalledFolder() {
    std::error_code ignored;
    const std::filesystem::path programFolder = std::filesystem::read_symlink("/proc/self/exe", ignored).parent_path();
    for (std::filesystem::path folder = programFolder;; folder = folder.parent_path()) {
        if (std::filesystem::is_directory(folder / "EDM", ignored)) return folder;
        if (folder == folder.parent_path()) return programFolder;
    }
}

}    // namespace

AString AutoName::installedDirectory() {
    if (!chosenFolder().empty()) return chosenFolder();
    if (const char* home = std::getenv("QUORBIN_HOME"); home && *home) return home;
    return findInstalledFolder();
}

void AutoName::setInstalledDirectory(const AString& folder) { chosenFolder() = folder; }
