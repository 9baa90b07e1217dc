/*
 * Reads through an attached descriptor and keeps its own count of the bytes left. attach takes
 * that count from the file's size, read lowers it, and seek works it out anew. These calls reach
 * the descriptor through attached, which throws while there is none.
 */
#include "module/toolkit/qelcore/QelInputStream.h"

#include "module/toolkit/qelcore/QelExceptions.h"

namespace QelCore {

QelInputStream::~QelInputStream() = default;
QelFileInputStream::~QelFileInputStream() { detach(); }

void QelFileInputStream::detach() {
    if (ownsDescriptor_) delete descriptor_;
    descriptor_ = nullptr;
}

void QelFileInputStream::attach(QelFileDescriptor* descriptor, bool takeOwnership) {
    if (!descriptor) throw QelInvalidArgumentException("No file provided");
    // Comes before any change: if size throws, the old descriptor stays attached with its count.
    available_ = descriptor->size();
    // Attaching the same descriptor again must not delete it.
    if (descriptor != descriptor_) detach();
    descriptor_ = descriptor;
    ownsDescriptor_ = takeOwnership;
}

QelFileDescriptor& QelFileInputStream::attached(const FunctionId& caller) const {
    if (!descriptor_) throw QelInvalidArgumentException("No file currently attached", caller);
    return *descriptor_;
}

std::uint64_t QelFileInputStream::available() {
    attached();
    return available_;
}

std::size_t QelFileInputStream::read(void* buffer, std::size_t size) {
    const std::size_t length = attached().read(buffer, size);
    available_ -= std::min<std::uint64_t>(length, available_);    // the file may have grown
    return length;
}

std::int64_t QelFileInputStream::seek(QelOrigin origin, std::int64_t offset) {
    const std::int64_t oldPosition = attached().seek(origin, offset);
    // A seek by 0 tells the new position. Beyond the end, available_ becomes 0.
    const std::uint64_t newPosition = static_cast<std::uint64_t>(descriptor_->seek(QelOrigin::Current, 0));
    available_ = descriptor_->size() - std::min(newPosition, descriptor_->size());
    return oldPosition;
}

}    // namespace QelCore
