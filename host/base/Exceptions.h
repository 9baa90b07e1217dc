// The exceptions of public operations, and the function that each of them names.
//
//   void EDMSelect::setSimpleType_(const AString& type) {
//       if (type.empty()) throw ArgumentException(FunctionId::here(), "type", "A type has a name.");
//
// Functions that throw for their callers take the caller along as a last parameter:
//
//   void require(bool fits, const FunctionId& caller = std::source_location::current());
#pragma once

#include <exception>
#include <source_location>
#include <string>
#include <string_view>

#include "host/base/AString.h"

// Names a function: file, line and signature as the compiler spells it. It refers to the program's constants, so
// making and copying one costs nothing.
class FunctionId {
public:
    constexpr FunctionId(const std::source_location& where)
        : file_(where.file_name()), line_(static_cast<int>(where.line())), signature_(where.function_name()) {}
    constexpr FunctionId(const char* file, int line, const char* signature)
        : file_(file), line_(line), signature_(signature) {}
    static constexpr FunctionId here(std::source_location where = std::source_location::current()) { return where; }

    constexpr const char* file() const { return file_; }
    constexpr int line() const { return line_; }
    constexpr const char* signature() const { return signature_; }

    // "IFCFileOwner::create", without result and parameters.
    std::string_view qualifiedName() const;

    // Whether this is the private function behind a public one: the same class, name and parameters, and an
    // underscore behind the name. Code in a lambda belongs to the function around it.
    bool isImplementationOf(const FunctionId& publicFunction) const;

private:
    const char* file_;
    int line_;
    const char* signature_;
};

class ApplicationException : public std::exception {
public:
    explicit ApplicationException(const FunctionId& function, const AString& message = {});
    ApplicationException(const ApplicationException&) = default;
    ~ApplicationException() override;

    const FunctionId& getFunctionId() const { return function_; }
    AString message() const { return AString(message_); }
    const char* what() const noexcept override { return message_.c_str(); }    // UTF-8

private:
    FunctionId function_;
    std::string message_;
};

class ArgumentException : public ApplicationException {
public:
    ArgumentException(const FunctionId& function, const AString& argument, const AString& message);
    ~ArgumentException() override;

    const AString& argumentName() const { return argument_; }

private:
    AString argument_;
};

class ArgumentNullException : public ArgumentException {
public:
    ArgumentNullException(const FunctionId& function, const AString& argument);
    ~ArgumentNullException() override;
};

class InvalidOperationException : public ApplicationException {
public:
    InvalidOperationException(const FunctionId& function, const AString& message);
    ~InvalidOperationException() override;

    // Whether it may leave a public operation although it arose further down.
    virtual bool isPassThrough() const;
};

// The object is of another kind than the question needs.
class InapplicableDataException : public InvalidOperationException {
public:
    InapplicableDataException(const FunctionId& function, const AString& message);
    ~InapplicableDataException() override;

    bool isPassThrough() const override;
};

// A mistake inside the application, at the function that it names.
class InternalException : public ApplicationException {
public:
    explicit InternalException(const FunctionId& function);
    ~InternalException() override;
};
