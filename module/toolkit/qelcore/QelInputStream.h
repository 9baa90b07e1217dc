// Input streams that report how many bytes are left.
//
//   QelFileInputStream archive;
//   archive.attach(new QelStreamFileDescriptor(QelFile(path), "rb"), true);
//   archive.read(buffer, sizeof buffer);
#pragma once

#include "host/base/Exceptions.h"
#include "module/toolkit/qelcore/QelFile.h"

namespace QelCore {

class QelInputStream {
public:
    virtual ~QelInputStream();

    virtual std::uint64_t available() = 0;
    virtual std::size_t read(void* buffer, std::size_t size) = 0;
    virtual std::int64_t seek(QelOrigin origin, std::int64_t offset) = 0;    // returns the old position
};

// Reads a file, which must be attached first. Otherwise, the functions throw a QelInvalidArgumentException.
class QelFileInputStream : public QelInputStream {
public:
    QelFileInputStream() = default;
    ~QelFileInputStream() override;
    QelFileInputStream(const QelFileInputStream&) = delete;
    QelFileInputStream& operator=(const QelFileInputStream&) = delete;

    // Opens the file, and replaces the one attached before. With `takeOwnership`, the stream deletes the descriptor.
    void attach(QelFileDescriptor* descriptor, bool takeOwnership);

    std::uint64_t available() override;
    std::size_t read(void* buffer, std::size_t size) override;
    std::int64_t seek(QelOrigin origin, std::int64_t offset) override;

private:
    QelFileDescriptor& attached(const FunctionId& caller = std::source_location::current()) const;
    void detach();

    bool ownsDescriptor_ = false;
    std::uint64_t available_ = 0;
    QelFileDescriptor* descriptor_ = nullptr;
};

}    // namespace QelCore
