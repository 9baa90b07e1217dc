#include "app/commands/Problems.h"

#include <stdexcept>

#include "host/base/FileUtil.h"

void requireUtf8(const std::string& path) {
    if (AString(path).toUtf8() != path) throw std::runtime_error("the name " + path + " is not in UTF-8");
}

void requireFile(const std::string& path) {
    if (FileUtil::dirExists(path)) throw std::runtime_error(path + " is a folder");
    if (!FileUtil::fileExists(path)) throw std::runtime_error("there is no file " + path);
}

std::string plainText(const AString& text) {
    std::string plain = text.toUtf8();
    for (const std::string mark : {"IFC: ", "IFC: ", "EDM Toolkit Error: "}) {    // some messages hold another
        if (plain.starts_with(mark)) plain.erase(0, mark.size());
    }
    if (!plain.empty() && plain[0] >= 'a' && plain[0] <= 'z') plain[0] += 'A' - 'a';
    return plain;
}

void ReasonListener::hear(const Diagnostic& diagnostic) {
    const bool onlySaysWhere = diagnostic.text.startsWith("IFC: EDM: ");
    if (!onlySaysWhere) reason = plainText(diagnostic.text);
}
