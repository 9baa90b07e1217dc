// Writes a file that only appears under its name when it is complete.
//
// The bytes go to a temporary file next to the target. If anything fails, or commit isn't called, the temporary file is
// removed and the user's old file stays unchanged.
//
//   AtomicFile file("house.ifc");
//   while (more) file.write(buffer);                       // does nothing after a failure
//   if (!file.commit()) log.error(0, 0, file.problem());   // "No space left on device"
#pragma once

#include <string>
#include <string_view>

namespace sdai {

class AtomicFile {
public:
    // If the target is a symbolic link, the file that it leads to is replaced or created, and not the link. An existing
    // target must be a regular file that the user may write. The new file gets its permissions and, if possible, its
    // owner and group.
    explicit AtomicFile(const std::string& target);
    ~AtomicFile();
    AtomicFile(const AtomicFile&) = delete;
    AtomicFile& operator=(const AtomicFile&) = delete;

    // Appends the bytes without buffering, so pass large pieces.
    bool write(std::string_view bytes);

    // The temporary file's path, for writers that open files themselves. Empty if the file couldn't be created, and
    // after a successful commit.
    const std::string& temporaryPath() const { return temporary_; }

    // Gives the new file its final name, and so replaces the old file. Returns false if this or anything before it
    // failed.
    bool commit();

    // Returns the first error, or an empty text.
    std::string problem() const;

private:
    int openTemporary();    // returns an errno, or 0
    bool fail(int code);

    std::string target_;       // with links resolved
    std::string temporary_;    // path of the new file; empty once that has replaced the target
    int file_ = -1;
    int error_ = 0;    // errno of the first failure
};

}    // namespace sdai
