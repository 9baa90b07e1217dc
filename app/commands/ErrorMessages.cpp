#include "app/commands/ErrorMessages.h"

#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <stdexcept>
#include <system_error>

#include "host/base/FileUtil.h"

std::string toPrintable(const AString& text) {
    const auto isControl = [](char16_t c) { return c < 0x20 || (c >= 0x7F && c < 0xA0) || c == 0x2028 || c == 0x2029; };
    std::u16string printable(text.view());
    std::ranges::replace_if(printable, isControl, u' ');
    return AString(std::move(printable)).toUtf8();
}

// Throws if the path is that of a folder, or isn't in UTF-8. The host's texts are Unicode, so a name in another
// encoding would refer to another file.
static void requireFileName(const std::string& path) {
    if (AString(path).toUtf8() != path) throw std::runtime_error("the name " + path + " is not in UTF-8");
    if (FileUtil::dirExists(path)) throw std::runtime_error(path + " is a folder");
}

void requireFile(const std::string& path) {
    requireFileName(path);
    if (!FileUtil::fileExists(path)) throw std::runtime_error("there is no file " + path);
}

EDMExportType::Enum checkTargetAndGetFormat(const std::string& path) {
    requireFileName(path);
    constexpr struct {
        const char* extension;
        EDMExportType::Enum format;
    } kFormats[] = {
        {".ifc", EDMExportType::Step},
        {".ifcXML", EDMExportType::Xml},
        {".ifcZIP", EDMExportType::ZippedStep},
    };
    const auto parts = FileUtil::Split(path);
    const auto row =
        std::ranges::find_if(kFormats, [&](const auto& r) { return parts.extension.compareNoCase(r.extension) == 0; });
    if (row == std::end(kFormats))
        throw std::runtime_error(path + " should end in .ifc, .ifcXML or .ifcZIP, which says what to write");
    const bool canCreateFiles = ::access(parts.folder.empty() ? "." : parts.folder.toUtf8().c_str(), W_OK | X_OK) == 0;
    if (!canCreateFiles || (::access(path.c_str(), W_OK) != 0 && errno != ENOENT))
        throw std::runtime_error(path + " can't be written. " + std::generic_category().message(errno));
    return row->format;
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

std::string toUserMessage(const AString& text) {
    std::string message = toPrintable(text);
    // Some messages contain another one, so the prefixes may be anywhere.
    for (const std::string prefix : {"IFC: ", "EDM Toolkit Error: "})
        for (std::size_t at = 0; (at = message.find(prefix, at)) != std::string::npos;)
            message.erase(at, prefix.size());
    if (!message.empty() && message[0] >= 'a' && message[0] <= 'z') message[0] += 'A' - 'a';
    return message;
}

void ReasonListener::onDiagnostic(const Diagnostic& diagnostic) {
    const bool onlyNamesFailedCall = diagnostic.text.startsWith("IFC: EDM: ");
    if (diagnostic.kind == Diagnostic::Warning && !onlyNamesFailedCall) reason = toUserMessage(diagnostic.text);
}
