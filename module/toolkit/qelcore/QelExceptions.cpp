#include "module/toolkit/qelcore/QelExceptions.h"

namespace QelCore {

QelException::QelException(const char* message, const FunctionId& function) : function_(function) {
    const std::size_t length = std::string_view(message).copy(message_, sizeof message_ - 1);
    message_[length] = 0;
}

QelException::~QelException() = default;

}    // namespace QelCore
