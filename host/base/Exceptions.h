// The exceptions of public operations. Each names the function that failed.
//
//   EDMSelect IFCInverseAggregate::getEDMSelect(int index) const {
//       if (index < 0 || index >= size()) throw ArgumentException(FunctionId::here(), "index", "No such element.");
//
// Functions that throw on behalf of their callers take the caller as their last parameter:
//
//   void require(bool fits, const FunctionId& caller = std::source_location::current());
#pragma once

#include <exception>
#include <source_location>
#include <string>
#include <string_view>

#include "host/base/AString.h"

// Identifies a function by file, line and signature. It only refers to string literals, so copies are cheap.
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

    // Returns the name without return type and parameters, such as "IFCFileOwner::create".
    std::string_view qualifiedName() const;

    // Returns whether this private function implements a public one: same class, name and parameters, with an
    // underscore after the name. A lambda counts as the function that contains it.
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
    ArgumentException(const FunctionId& function, const AString& argumentName, const AString& message);
    ~ArgumentException() override;

    const AString& argumentName() const { return argumentName_; }

private:
    AString argumentName_;
};

class ArgumentNullException : public ArgumentException {
public:
    ArgumentNullException(const FunctionId& function, const AString& argumentName);
    ~ArgumentNullException() override;
};

class InvalidOperationException : public ApplicationException {
public:
    InvalidOperationException(const FunctionId& function, const AString& message);
    ~InvalidOperationException() override;

    // Returns whether public operations pass the exception on if a function below them threw it.
    virtual bool isPassThrough() const;
};

// The operation doesn't apply to this kind of object.
class InapplicableDataException : public InvalidOperationException {
public:
    InapplicableDataException(const FunctionId& function, const AString& message);
    ~InapplicableDataException() override;

    bool isPassThrough() const override;
};

// An internal error of the application, in the function that it names.
class InternalException : public ApplicationException {
public:
    explicit InternalException(const FunctionId& function);
    ~InternalException() override;
};
