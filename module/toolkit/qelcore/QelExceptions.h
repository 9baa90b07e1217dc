// Exceptions for problems with texts, files and streams. They name the function that threw them.
#pragma once

#include <exception>

#include "host/base/Exceptions.h"

namespace QelCore {

class QelException : public std::exception {
public:
    // Keeps the first 511 bytes of the message, so that copying can't fail.
    QelException(const char* message, const FunctionId& function);
    ~QelException() override;

    virtual const char* typeName() const = 0;
    const char* what() const noexcept override { return message_; }
    const FunctionId& function() const { return function_; }

private:
    char message_[512];
    FunctionId function_;
};

#define QEL_EXCEPTION(Name)                                                                              \
    struct Name : QelException {                                                                         \
        explicit Name(const char* message, const FunctionId& function = std::source_location::current()) \
            : QelException(message, function) {}                                                         \
        const char* typeName() const override { return #Name; }                                          \
    };

QEL_EXCEPTION(QelInvalidArgumentException)
QEL_EXCEPTION(QelInvalidTypeException)
QEL_EXCEPTION(QelIOException)
QEL_EXCEPTION(QelMemoryException)
QEL_EXCEPTION(QelNotImplementedException)
QEL_EXCEPTION(QelOverflowException)
QEL_EXCEPTION(QelStringException)

#undef QEL_EXCEPTION

}    // namespace QelCore
