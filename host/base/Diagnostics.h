// Warnings and debug output for developers, not for users.
//
//   dbgWarn("IFC: Element %d has no type.", id);
//   dbgWarn(DbgSeverity::Serious, "An exception thrown from exportIFC.");
//
// Warnings go to the newest DiagnosticListener and, with QUORBIN_WARNINGS=1 in the environment, to standard error.
// Without either, they cost little, because their texts aren't formatted.
#pragma once

#include <source_location>

#include "host/base/AString.h"

enum class DbgSeverity { Serious = 5, Ordinary = 8 };

// The format of a warning and its source location. Only a literal is accepted: text from a file must be an argument.
struct DbgFormat {
    template <std::size_t size>
    consteval DbgFormat(const char (&literal)[size], std::source_location place = std::source_location::current())
        : text(literal), where(place) {}

    const char* text;
    std::source_location where;
};

bool isDbgWarnEnabled();
void dbgWarnAt(const std::source_location& where, DbgSeverity severity, const AString& text);

template <class... Arguments>
void dbgWarn(DbgSeverity severity, DbgFormat format, const Arguments&... arguments) {
    if (isDbgWarnEnabled()) dbgWarnAt(format.where, severity, AString::format(format.text, arguments...));
}

template <class... Arguments>
void dbgWarn(DbgFormat format, const Arguments&... arguments) {
    dbgWarn(DbgSeverity::Ordinary, format, arguments...);
}

// Prints a text to standard error, and passes it to the newest DiagnosticListener. Callers check first that a debug
// switch asks for it.
void dbgOut(const AString& text);
