// What the developers of the application want to know and its users don't.
//
//   dbgWarn("IFC: Element %d has no type.", id);
//   dbgWarn(DbgSeverity::Serious, "An exception thrown from exportIFC.");
//
// A warning never changes what happens next. Nobody hears it unless a DiagnosticListener is there or the environment
// says QUORBIN_WARNINGS=1, and then it goes to standard error; unheard, it costs a look at a flag.
#pragma once

#include <source_location>
#include <type_traits>

#include "host/base/AString.h"

enum class DbgSeverity { Serious = 5, Ordinary = 8 };

// The format of a warning and the place where it stands. Only a literal can be one: a text from a file is an argument.
struct DbgFormat {
    template <std::size_t size>
    consteval DbgFormat(const char (&literal)[size], std::source_location place = std::source_location::current())
        : text(literal), where(place) {}

    const char* text;
    std::source_location where;
};

bool isDbgWarnHeard();
void dbgWarnAt(const std::source_location& where, DbgSeverity severity, const AString& text);

template <class... Arguments>
void dbgWarn(DbgSeverity severity, DbgFormat format, const Arguments&... arguments) {
    if (isDbgWarnHeard()) dbgWarnAt(format.where, severity, AString::format(format.text, arguments...));
}

template <class... Arguments>
void dbgWarn(DbgFormat format, const Arguments&... arguments) {
    dbgWarn(DbgSeverity::Ordinary, format, arguments...);
}

// Prints a text on standard error as it is: whoever calls this was asked to speak, by a debug switch.
void dbgOut(const AString& text);
