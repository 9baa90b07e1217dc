// Tells somebody who waits at a terminal what is being done, once it takes more than a second.
//
//   const Progress progress("Reading house.ifc");
#pragma once

#include <condition_variable>
#include <mutex>
#include <string>
#include <thread>

class Progress {
public:
    explicit Progress(std::string activity);
    ~Progress();
    Progress(const Progress&) = delete;
    Progress& operator=(const Progress&) = delete;

private:
    void show();

    const std::string activity_;
    std::mutex mutex_;
    std::condition_variable ended_;
    bool hasEnded_ = false;
    std::thread thread_;
};
