// Listeners for warnings, debug output and journal lines.
//
//   DiagnosticRecorder recorder;
//   dbgWarn("IFC: Element %d has no type.", 7);
//   EXPECT_THAT(recorder.texts(Diagnostic::Warning), ElementsAre("IFC: Element 7 has no type."));
#pragma once

#include <source_location>
#include <vector>

#include "host/base/Diagnostics.h"

struct Diagnostic {
    enum Kind { Warning, Output, Journal };

    Kind kind;
    DbgSeverity severity;          // only for warnings
    std::source_location where;    // only for warnings
    AString text;
};

// Receives diagnostics while it exists and is the newest listener.
class DiagnosticListener {
public:
    DiagnosticListener();
    virtual ~DiagnosticListener();
    DiagnosticListener(const DiagnosticListener&) = delete;
    DiagnosticListener& operator=(const DiagnosticListener&) = delete;

    virtual void onDiagnostic(const Diagnostic& diagnostic) = 0;

    // Returns the newest listener, or null.
    static DiagnosticListener* current();

private:
    DiagnosticListener* previous_;
};

// Suppresses all warnings while it exists, for attempts that may fail.
//
//   const DiagnosticSilence quiet;
//   entity.setValueNoType(attribute, value);    // not every entity has this attribute
class DiagnosticSilence {
public:
    DiagnosticSilence();
    ~DiagnosticSilence();
    DiagnosticSilence(const DiagnosticSilence&) = delete;
    DiagnosticSilence& operator=(const DiagnosticSilence&) = delete;
};

class DiagnosticRecorder : public DiagnosticListener {
public:
    ~DiagnosticRecorder() override;

    void onDiagnostic(const Diagnostic& diagnostic) override { all_.push_back(diagnostic); }

    const std::vector<Diagnostic>& all() const { return all_; }
    std::vector<AString> texts(Diagnostic::Kind kind) const;
    void clear() { all_.clear(); }

private:
    std::vector<Diagnostic> all_;
};
