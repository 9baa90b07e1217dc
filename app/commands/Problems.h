// Why a file can't be read or written, in words for the program's user.
#pragma once

#include <string>

#include "host/base/DiagnosticListener.h"

// The host's texts are Unicode, so a name of other bytes would lead to another file. Throws a std::runtime_error.
void requireUtf8(const std::string& path);
// Names may hold what separates columns and lines, and what terminals take for commands: blanks stand in their place.
std::string asCell(const AString& text);
// Throws when there is none to read.
void requireFile(const std::string& path);
// Throws when nothing can be written where the file is to lie.
void requireFolderFor(const std::string& path);

// A sentence, without the marks that tell developers where a text comes from.
std::string plainText(const AString& text);

// The module tells its callers that something failed, and the developers why.
class ReasonListener : public DiagnosticListener {
public:
    void hear(const Diagnostic& diagnostic) override;
    std::string reason;    // the latest
};
