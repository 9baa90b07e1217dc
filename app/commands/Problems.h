// Why a file can't be read or written, in words for the program's user.
#pragma once

#include <functional>
#include <string>

#include "IFCFileWriteOptions.h"
#include "host/base/DiagnosticListener.h"

// Names may hold what separates columns and lines, and what terminals take for commands: blanks stand in their place.
std::string asCell(const AString& text);

// Throw a std::runtime_error when there is no such file to read, and when none can be written under that name. What it
// will hold its extension says: .ifc, .ifcXML or .ifcZIP.
void requireFile(const std::string& path);
EDMExportType::Enum requireTarget(const std::string& path);

// The exit code of the work. Of work that throws it is 1, and standard error says why.
int tellProblems(const std::function<int()>& work);

// A sentence, without the marks that tell developers where a text comes from.
std::string plainText(const AString& text);

// The module tells its callers that something failed, and the developers why.
class ReasonListener : public DiagnosticListener {
public:
    void hear(const Diagnostic& diagnostic) override;
    std::string reason;    // the latest
};
