// Functions for files and folders, and for random GUIDs. Paths have "/" between their parts.
#pragma once

#include "host/base/AString.h"

namespace FileUtil {

bool fileExists(const AString& path);
bool dirExists(const AString& path);

// Creates missing parent folders as well. Returns true if the folder exists afterwards.
bool createDirectory(const AString& path);

bool removeFile(const AString& path);

// Returns "a/b" for "a/b/house.ifc", and an empty text for "house.ifc".
AString directoryFromFile(const AString& path);
// Joins the two with "/", unless the folder is empty or ends with one.
AString joinPath(const AString& folder, const AString& name);

// Splits "a/b/house.ifc" into "a/b/", "house" and ".ifc". `drive` is always empty.
struct PathParts {
    AString drive;
    AString folder;
    AString name;
    AString extension;
};
PathParts Split(const AString& path);

// Makes a new random GUID. Returns false if the system has no random numbers.
[[nodiscard]] bool createGuid(unsigned char (&bytes)[16]);

// Returns a new GUID, such as "3F2504E0-4F89-41D3-9A0C-0305E82C3301". Throws an InternalException if that fails.
AString getGUIDString();

AString getTempDirectory();

// A new folder that only this user may read. The destructor deletes it with its contents.
class AutoCleanTempFolder {
public:
    // Throws an InternalException if the folder can't be created.
    explicit AutoCleanTempFolder(const AString& parent = getTempDirectory());
    ~AutoCleanTempFolder();
    AutoCleanTempFolder(const AutoCleanTempFolder&) = delete;
    AutoCleanTempFolder& operator=(const AutoCleanTempFolder&) = delete;

    const AString& getPath() const { return path_; }
    void keep() { isKept_ = true; }    // for debugging

private:
    AString path_;
    int folderFd_ = -1;    // stays open, so that removeTemporaries finds it
    bool isKept_ = false;
};

// Deletes temporary folders and unfinished files, for signal handlers that end the program: everything that is open and
// has ".part-" and the id of this process in its path.
void removeTemporaries();

}    // namespace FileUtil
