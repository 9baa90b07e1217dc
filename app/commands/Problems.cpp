#include "app/commands/Problems.h"

#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <stdexcept>
#include <system_error>

#include "host/base/FileUtil.h"

std::string asCell(const AString& text) {
    const auto isControl = [](char16_t c) { return c < 0x20 || (c >= 0x7F && c < 0xA0) || c == 0x2028 || c == 0x2029; };
    std::u16string cell(text.view());
    std::ranges::replace_if(cell, isControl, u' ');
    return AString(std::move(cell)).toUtf8();
}

// Throws if the path isn't in UTF-8. The host's texts are Unicode, so a name in another encoding would refer to another
// file.
static void requireUtf8(const std::string& path) {
    if (AString(path).toUtf8() != path) throw std::runtime_error("the name " + path + " is not in UTF-8");
}

void requireFile(const std::string& path) {
    requireUtf8(path);
    if (FileUtil::dirExists(path)) throw std::runtime_error(path + " is a folder");
    if (!FileUtil::fileExists(path)) throw std::runtime_error("there is no file " + path);
}

EDMExportType::Enum requireTarget(const std::string& path) {
    requireUtf8(path);
    constexpr struct {
        const char* extension;
        EDMExportType::Enum format;
    } kFormats[] = {
        {".ifc", EDMExportType::Step},
        {".ifcXML", EDMExportType::Xml},
        {".ifcZIP", EDMExportType::ZippedStep},
    };
    const auto parts = FileUtil::Split(path);
    const auto known = std::ranges::find_if(
        kFormats, [&](const auto& row) { return parts.extension.compareNoCase(row.extension) == 0; });
    if (known == std::end(kFormats))
        throw std::runtime_error(path + " should end in .ifc, .ifcXML or .ifcZIP, which says what to write");
    const bool canCreateFiles = ::access(parts.folder.empty() ? "." : parts.folder.toUtf8().c_str(), W_OK | X_OK) == 0;
    if (!canCreateFiles || (::access(path.c_str(), W_OK) != 0 && errno != ENOENT))
        throw std::runtime_error(path + " can't be written. " + std::generic_category().message(errno));
    return known->format;
}

int runAndReportErrors(const std::function<int()>& work) {
    try {
        return work();
    } catch (const std::exception& problem) {
        std::fflush(stdout);    // keeps the order if output and errors go to one file
        std::fprintf(stderr, "quorbin: %s\n", problem.what());
        return 1;
    }
}

std::string plainText(const AString& text) {
    std::string plain = asCell(text);
    // Some messages contain another one, so the prefixes may be anywhere.
    for (const std::string mark : {"IFC: ", "EDM Toolkit Error: "})
        for (std::size_t at = 0; (at = plain.find(mark, at)) != std::string::npos;) plain.erase(at, mark.size());
    if (!plain.empty() && plain[0] >= 'a' && plain[0] <= 'z') plain[0] += 'A' - 'a';
    return plain;
}

void ReasonListener::onDiagnostic(const Diagnostic& diagnostic) {
    const bool onlySaysWhere = diagnostic.text.startsWith("IFC: EDM: ");
    if (diagnostic.kind == Diagnostic::Warning && !onlySaysWhere) reason = plainText(diagnostic.text);
}
