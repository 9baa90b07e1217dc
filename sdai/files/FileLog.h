// The log of reading or writing a file: the faults with their lines and instances, and how many there were.
//
//   FileLog log("Read house.ifc");
//   log.error(812, 45, "IFCWALLL isn't an entity of IFC2X3");
//   log.save("house.ifc.log");
//
// gives
//
//   Read house.ifc
//   line 812, #45: error: IFCWALLL isn't an entity of IFC2X3
//   1 error, 0 warnings
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace sdai {

class FileLog {
public:
    // The log lists this many faults and only counts the others, because people read it, and a bad file may have
    // millions.
    static constexpr int kMaxListed = 2000;

    explicit FileLog(std::string_view title);

    // Line 0 or instance 0 means that there is none. An entry always takes one line, whatever the text contains.
    void error(std::uint64_t line, std::uint32_t instance, std::string_view text);
    void warning(std::uint64_t line, std::uint32_t instance, std::string_view text);
    void note(std::string_view text);

    // Counts faults that the caller doesn't list.
    void addUnlisted(std::uint64_t errors, std::uint64_t warnings);

    int errors() const;
    int warnings() const;
    // Returns the text of the last call of `error`, with the line if there is one. Empty if there was no such call.
    const std::string& lastError() const { return lastError_; }
    // Returns the title, the notes and the listed faults, one per line.
    const std::string& text() const { return text_; }

    // Does nothing if the name is null or empty. A log that can't be written is no reason to fail.
    void save(const char* file) const;

private:
    void add(const char* severity, std::uint64_t line, std::uint32_t instance, std::string_view text);
    void addLine(std::string_view text);

    std::string text_;
    std::string lastError_;
    int numListed_ = 0;
    std::uint64_t errors_ = 0;
    std::uint64_t warnings_ = 0;
};

}    // namespace sdai
