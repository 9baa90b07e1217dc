// Simulates a full disk while it exists: the process can't write files of more than `maxFileSize` bytes.
//
//   const FullDisk disk(1000);
//   EXPECT_FALSE(file.write(std::string(2000, 'x')));
#pragma once

#include <sys/resource.h>

#include <csignal>

class FullDisk {
public:
    explicit FullDisk(rlim_t maxFileSize) : previousHandler_(std::signal(SIGXFSZ, SIG_IGN)) {
        getrlimit(RLIMIT_FSIZE, &previousLimit_);
        const rlimit small{maxFileSize, previousLimit_.rlim_max};
        setrlimit(RLIMIT_FSIZE, &small);
    }
    ~FullDisk() {
        setrlimit(RLIMIT_FSIZE, &previousLimit_);
        std::signal(SIGXFSZ, previousHandler_);
    }
    FullDisk(const FullDisk&) = delete;
    FullDisk& operator=(const FullDisk&) = delete;

private:
    void (*previousHandler_)(int);
    rlimit previousLimit_;
};
