// What there is to say about one read or written file: each fault with its line and instance, and how many there
// were. Readers and writers leave it beside the file, whether they succeed or not.
//
//   FileLog log("Read house.ifc");
//   log.error(812, 45, "IFCWALLL is no entity of IFC2X3");
//   log.save("house.ifc.log");
//
// gives
//
//   Read house.ifc
//   line 812, #45: error: IFCWALLL is no entity of IFC2X3
//   1 error, 0 warnings
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace sdai {

class FileLog {
public:
    // Faults beyond this many are counted only: a log is for people, and a bad file may have millions.
    static constexpr int kListed = 2000;

    explicit FileLog(std::string_view title);

    // Line 0 and instance 0 mean that there is none to name. Whatever the text holds, it stays one line.
    void error(std::uint64_t line, std::uint32_t instance, std::string_view text);
    void warning(std::uint64_t line, std::uint32_t instance, std::string_view text);
    void note(std::string_view text);

    // Faults that the caller had no room to describe.
    void addUnlisted(std::uint64_t errors, std::uint64_t warnings);

    int errors() const;
    int warnings() const;
    // With its line, when it has one. Empty when there was none.
    const std::string& lastError() const { return lastError_; }
    // The title and the faults, a line each.
    const std::string& text() const { return text_; }

    // A log that can't be written is no reason to fail; a null or empty name means that nobody wants one.
    void save(const char* file) const;

private:
    void add(const char* severity, std::uint64_t line, std::uint32_t instance, std::string_view text);
    void addLine(std::string_view text);

    std::string text_;
    std::string lastError_;
    int listed_ = 0;
    std::uint64_t errors_ = 0;
    std::uint64_t warnings_ = 0;
};

}    // namespace sdai
