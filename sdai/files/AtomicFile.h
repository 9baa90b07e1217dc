// A file that appears under its name when it is whole, and not before.
//
// The bytes go to a temporary file beside the target. If anything fails, or nobody commits, that one is removed
// and the file which the user had stays as it was.
//
//   AtomicFile file("house.ifc");
//   while (more) file.write(buffer);                       // after a failure the rest do nothing
//   if (!file.commit()) log.error(0, 0, file.problem());   // "No space left on device"
#pragma once

#include <string>
#include <string_view>

namespace sdai {

class AtomicFile {
public:
    // A link is followed, so that the file it points to is replaced. Anything but a regular file is refused, and
    // so is one that the user may not write. The new file gets the old one's rights, and its owner if it can.
    explicit AtomicFile(const std::string& target);
    ~AtomicFile();
    AtomicFile(const AtomicFile&) = delete;
    AtomicFile& operator=(const AtomicFile&) = delete;

    // Appends. Each call goes to the system, so hand over large pieces.
    bool write(std::string_view bytes);

    // For writers that open files by name themselves. Empty when there was a problem at the start.
    const std::string& temporary() const { return temporary_; }

    // Puts the new file in the place of the old one. False when this or anything before it failed.
    bool commit();

    // What failed first. Empty when nothing did.
    std::string problem() const;

private:
    int openTemporary();    // an errno, or 0
    bool fail(int code);

    std::string target_;       // with links resolved
    std::string temporary_;    // empty: nothing to remove
    int file_ = -1;
    int error_ = 0;    // errno of the first failure
};

}    // namespace sdai
