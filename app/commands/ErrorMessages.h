// Reports errors to the user, such as files that can't be read or written.
#pragma once

#include <functional>
#include <string>

#include "IFCFileWriteOptions.h"
#include "host/base/DiagnosticListener.h"

// Replaces control characters, which could break a table or control the terminal, by blanks.
std::string toPrintable(const AString& text);

// Throws a std::runtime_error if there is no such file, if it is a folder, or if its name isn't in UTF-8.
void requireFile(const std::string& path);
// Returns the format for the extension: .ifc, .ifcXML or .ifcZIP. Throws a std::runtime_error for other extensions, if
// the name isn't in UTF-8, or if the file or its folder isn't writable.
EDMExportType::Enum checkTargetAndGetFormat(const std::string& path);

// Returns the exit code of `work`. If it throws, reports the reason on standard error and returns 1.
int runAndReportErrors(const std::function<int()>& work);

// Returns the message for users: without prefixes for developers such as "IFC: ", and starting with a capital letter.
std::string toUserMessage(const AString& text);

// Keeps the latest warning to developers, which gives the reason for a failure. Skips warnings that only name the call
// that failed.
class ReasonListener : public DiagnosticListener {
public:
    void onDiagnostic(const Diagnostic& diagnostic) override;
    std::string reason;
};
