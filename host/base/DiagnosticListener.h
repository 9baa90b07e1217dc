// Hears everything that is said to developers: warnings, debug output and lines of the journal.
//
//   DiagnosticRecorder recorder;
//   model.close();
//   EXPECT_THAT(recorder.texts(Diagnostic::Warning), ElementsAre("IFC: The model is closed already."));
#pragma once

#include <source_location>
#include <vector>

#include "host/base/Diagnostics.h"

struct Diagnostic {
    enum Kind { Warning, Output, Journal };

    Kind kind;
    DbgSeverity severity;          // of warnings
    std::source_location where;    // of warnings
    AString text;
};

// Hears while it lives; the newest one alone does.
class DiagnosticListener {
public:
    DiagnosticListener();
    virtual ~DiagnosticListener();
    DiagnosticListener(const DiagnosticListener&) = delete;
    DiagnosticListener& operator=(const DiagnosticListener&) = delete;

    virtual void hear(const Diagnostic& diagnostic) = 0;

    // Null when nobody listens.
    static DiagnosticListener* current();

private:
    DiagnosticListener* previous_;
};

// A try that may fail is no alarm. While this lives, nobody hears a warning, not even who asked the
// environment for them.
//
//   const DiagnosticSilence quiet;
//   entity.setValueNoType(attribute, value);    // not every entity has it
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

    void hear(const Diagnostic& diagnostic) override { all_.push_back(diagnostic); }

    const std::vector<Diagnostic>& all() const { return all_; }
    std::vector<AString> texts(Diagnostic::Kind kind) const;
    void clear() { all_.clear(); }

private:
    std::vector<Diagnostic> all_;
};
