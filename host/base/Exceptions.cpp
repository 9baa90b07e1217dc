#include "host/base/Exceptions.h"

namespace {

// The parts of a signature as g++ spells it:
//   "OwnerReturn<IFCFileOwner> IFCFileOwner::create_(const IFCFileModelOptions&) const [with T = int]"
struct Signature {
    std::string_view name;          // "IFCFileOwner::create_"
    std::string_view parameters;    // "(const IFCFileModelOptions&) const"
};

std::string_view textBefore(std::string_view text, std::string_view mark) { return text.substr(0, text.find(mark)); }

std::size_t findOpeningParenthesis(std::string_view text, std::size_t closing) {
    int depth = 0;
    for (std::size_t i = closing + 1; i-- > 0;) {
        if (text[i] == ')') ++depth;
        if (text[i] == '(' && --depth == 0) return i;
    }
    return 0;
}

// Returns where the name that ends at `end` begins: after the last space, "*" or "&" outside template arguments.
std::size_t findNameStart(std::string_view text, std::size_t end) {
    int depth = 0;
    for (std::size_t i = end; i-- > 0;) {
        if (text[i] == '>') ++depth;
        if (text[i] == '<') --depth;
        if (depth == 0 && (text[i] == ' ' || text[i] == '*' || text[i] == '&')) return i + 1;
    }
    return 0;
}

Signature splitSignature(std::string_view text) {
    // These mark a template in g++, and a lambda in g++ and in clang.
    for (const std::string_view tail : {" [with ", "::<lambda", "::(anonymous class)"}) text = textBefore(text, tail);
    const std::size_t closing = text.rfind(')');
    if (closing == std::string_view::npos) return {text, {}};
    const std::size_t opening = findOpeningParenthesis(text, closing);
    const std::size_t start = findNameStart(text, opening);
    return {text.substr(start, opening - start), text.substr(opening)};
}

}    // namespace

std::string_view FunctionId::qualifiedName() const { return splitSignature(signature_).name; }

bool FunctionId::isImplementationOf(const FunctionId& publicFunction) const {
    const Signature implementation = splitSignature(signature_);
    const Signature declaration = splitSignature(publicFunction.signature_);
    return implementation.name.size() == declaration.name.size() + 1 && implementation.name.ends_with('_') &&
           implementation.name.starts_with(declaration.name) && implementation.parameters == declaration.parameters;
}

ApplicationException::ApplicationException(const FunctionId& function, const AString& message)
    : function_(function), message_(message.toUtf8()) {}
ApplicationException::~ApplicationException() = default;

ArgumentException::ArgumentException(const FunctionId& function, const AString& argumentName, const AString& message)
    : ApplicationException(function, message), argumentName_(argumentName) {}
ArgumentException::~ArgumentException() = default;

ArgumentNullException::ArgumentNullException(const FunctionId& function, const AString& argumentName)
    : ArgumentException(function, argumentName, AString::format("The argument \"%s\" is missing.", argumentName)) {}
ArgumentNullException::~ArgumentNullException() = default;

InvalidOperationException::InvalidOperationException(const FunctionId& function, const AString& message)
    : ApplicationException(function, message) {}
InvalidOperationException::~InvalidOperationException() = default;
bool InvalidOperationException::isPassThrough() const { return false; }

InapplicableDataException::InapplicableDataException(const FunctionId& function, const AString& message)
    : InvalidOperationException(function, message) {}
InapplicableDataException::~InapplicableDataException() = default;
bool InapplicableDataException::isPassThrough() const { return true; }

InternalException::InternalException(const FunctionId& function)
    : ApplicationException(function, AString::format("Internal error in %s.", function.qualifiedName())) {}
InternalException::~InternalException() = default;
