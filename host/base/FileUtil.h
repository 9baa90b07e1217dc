// Files and folders. Paths are texts with "/" between their parts.
#pragma once

#include "host/base/AString.h"

namespace FileUtil {

bool fileExists(const AString& path);
bool dirExists(const AString& path);

// With the folders above it. True when the folder is there afterwards.
bool createDirectory(const AString& path);

bool removeFile(const AString& path);

// "a/b/house.ifc" gives "a/b", and "house.ifc" gives nothing.
AString directoryFromFile(const AString& path);
// One "/" between the two.
AString joinPath(const AString& folder, const AString& name);

// "a/b/house.ifc" is "a/b/", "house" and ".ifc"; the three together give the path again. There are no drives here.
struct PathParts {
    AString drive;
    AString folder;
    AString name;
    AString extension;
};
PathParts Split(const AString& path);

// 16 new bytes, marked as a random GUID. False when the system has none to give.
[[nodiscard]] bool createGuid(unsigned char (&bytes)[16]);

// A new one each time: "3F2504E0-4F89-41D3-9A0C-0305E82C3301". An InternalException when there is none.
AString getGUIDString();

// Where the system wants temporary files.
AString getTempDirectory();

// A new, empty folder that only this user may read. It goes with everything in it.
class AutoCleanTempFolder {
public:
    // An InternalException when there is no place for it.
    explicit AutoCleanTempFolder(const AString& parent = getTempDirectory());
    ~AutoCleanTempFolder();
    AutoCleanTempFolder(const AutoCleanTempFolder&) = delete;
    AutoCleanTempFolder& operator=(const AutoCleanTempFolder&) = delete;

    const AString& getPath() const { return path_; }
    void keep() { isKept_ = true; }    // for developers, who want to look into it

private:
    AString path_;
    int folder_ = -1;    // open, so that removeTemporaries finds it
    bool isKept_ = false;
};

// Takes away what is half written, for a signal handler that ends the program then: temporary folders, and all files
// that are open and have ".part-" and the number of this process in their names.
void removeTemporaries();

}    // namespace FileUtil
