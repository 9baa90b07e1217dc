#include "app/commands/Problems.h"

#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <stdexcept>
#include <system_error>

#include "host/base/FileUtil.h"

void requireUtf8(const std::string& path) {
    if (AString(path).toUtf8() != path) throw std::runtime_error("the name " + path + " is not in UTF-8");
}

std::string asCell(const AString& text) {
    const auto isControl = [](char16_t c) { return c < 0x20 || (c >= 0x7F && c < 0xA0) || c == 0x2028 || c == 0x2029; };
    std::u16string cell(text.view());
    std::ranges::replace_if(cell, isControl, u' ');
    return AString(std::move(cell)).toUtf8();
}

void requireFile(const std::string& path) {
    if (FileUtil::dirExists(path)) throw std::runtime_error(path + " is a folder");
    if (!FileUtil::fileExists(path)) throw std::runtime_error("there is no file " + path);
}

void requireFolderFor(const std::string& path) {
    const std::string folder = FileUtil::Split(path).folder.toUtf8();
    if (::access(folder.empty() ? "." : folder.c_str(), W_OK | X_OK) != 0)
        throw std::runtime_error(path + " can't be written. " + std::generic_category().message(errno));
}

std::string plainText(const AString& text) {
    std::string plain = text.toUtf8();
    for (const std::string mark : {"IFC: ", "EDM Toolkit Error: "})
        for (std::size_t at = 0; (at = plain.find(mark, at)) != std::string::npos;) plain.erase(at, mark.size());    // some messages hold another
    if (!plain.empty() && plain[0] >= 'a' && plain[0] <= 'z') plain[0] += 'A' - 'a';
    return plain;
}

void ReasonListener::hear(const Diagnostic& diagnostic) {
    const bool onlySaysWhere = diagnostic.text.startsWith("IFC: EDM: ");
    if (diagnostic.kind == Diagnostic::Warning && !onlySaysWhere) reason = plainText(diagnostic.text);
}
