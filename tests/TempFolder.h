// A folder of its own for each test, which is gone afterwards.
#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

class TempFolder : public ::testing::Test {
protected:
    TempFolder() {
        char pattern[] = "/tmp/quorbin-test-XXXXXX";
        folder = ::mkdtemp(pattern);
    }
    ~TempFolder() override { std::filesystem::remove_all(folder); }

    std::filesystem::path folder;
};
