// Files that are opened on first use.
//
//   QelStreamFileDescriptor file(QelFile("house.ifcZIP"), "rb");
//   while (std::size_t length = file.read(buffer, sizeof buffer)) ...
//   file.close();
#pragma once

#include <cstdint>
#include <cstdio>

#include "module/toolkit/qelcore/QelString.h"

namespace QelCore {

class QelFile {
public:
    explicit QelFile(const QelString& path) : path_(path) {}
    virtual ~QelFile();

    virtual const QelString& getPath() const { return path_; }

private:
    QelString path_;
};

// The reference point of a position. The numbers are those of the C library.
enum class QelOrigin : int { Start = 0, Current = 1, End = 2 };

class QelFileDescriptor {
public:
    explicit QelFileDescriptor(const QelFile& file) : file_(file) {}
    virtual ~QelFileDescriptor();

    virtual void open() = 0;
    virtual int close() = 0;
    virtual std::uint64_t size() = 0;

    // Descriptors that don't support an operation throw a QelNotImplementedException.
    virtual std::size_t read(void* buffer, std::size_t size);
    virtual std::int64_t seek(QelOrigin origin, std::int64_t offset);    // returns the old position
    virtual std::size_t write(const void* buffer, std::size_t size);
    virtual void flush();

    const QelFile& file() const { return file_; }

private:
    QelFile file_;
};

// A file on disk. All functions except `open` and `close` open it if necessary. Failures throw a QelIOException, except
// in `close`.
class QelStreamFileDescriptor : public QelFileDescriptor {
public:
    // The mode is that of fopen.
    QelStreamFileDescriptor(const QelFile& file, const QelString& mode) : QelFileDescriptor(file), mode_(mode) {}
    ~QelStreamFileDescriptor() override;
    QelStreamFileDescriptor(const QelStreamFileDescriptor&) = delete;
    QelStreamFileDescriptor& operator=(const QelStreamFileDescriptor&) = delete;

    void open() override;
    // Returns 0 if everything was written successfully, or if the file wasn't open.
    int close() override;
    std::uint64_t size() override;    // at the time of opening
    std::size_t read(void* buffer, std::size_t size) override;
    std::int64_t seek(QelOrigin origin, std::int64_t offset) override;
    std::size_t write(const void* buffer, std::size_t size) override;
    void flush() override;

private:
    std::FILE* stream();

    std::FILE* stream_ = nullptr;
    std::uint64_t size_ = 0;
    QelString mode_;
};

}    // namespace QelCore
