#include "host/base/Diagnostics.h"

#include <cstdio>
#include <cstdlib>

#include "host/base/DiagnosticListener.h"

namespace {

constinit DiagnosticListener* newestDiagnosticListener = nullptr;
constinit int numSilences = 0;

bool isEnabledInEnvironment(const char* variable) {
    const char* value = std::getenv(variable);
    return value && *value && std::string_view(value) != "0";
}
const bool printsWarnings = isEnabledInEnvironment("QUORBIN_WARNINGS");

}    // namespace

bool isDbgWarnEnabled() { return !numSilences && (newestDiagnosticListener || printsWarnings); }

void dbgWarnAt(const std::source_location& where, DbgSeverity severity, const AString& text) {
    if (numSilences) return;
    if (newestDiagnosticListener) newestDiagnosticListener->onDiagnostic({Diagnostic::Warning, severity, where, text});
    if (printsWarnings) std::fprintf(stderr, "%s:%u: %s\n", where.file_name(), where.line(), text.toUtf8().c_str());
}

void dbgOut(const AString& text) {
    if (newestDiagnosticListener)
        newestDiagnosticListener->onDiagnostic({Diagnostic::Output, DbgSeverity::Ordinary, {}, text});
    std::fputs(text.toUtf8().c_str(), stderr);
}

DiagnosticListener::DiagnosticListener() : previous_(newestDiagnosticListener) { newestDiagnosticListener = this; }
DiagnosticListener::~DiagnosticListener() { newestDiagnosticListener = previous_; }

DiagnosticSilence::DiagnosticSilence() { ++numSilences; }
DiagnosticSilence::~DiagnosticSilence() { --numSilences; }

DiagnosticListener* DiagnosticListener::current() { return newestDiagnosticListener; }

DiagnosticRecorder::~DiagnosticRecorder() = default;

std::vector<AString> DiagnosticRecorder::texts(Diagnostic::Kind kind) const {
    std::vector<AString> texts;
    for (const Diagnostic& diagnostic : all_) {
        if (diagnostic.kind == kind) texts.push_back(diagnostic.text);
    }
    return texts;
}
