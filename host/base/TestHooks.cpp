#include "host/base/TestHooks.h"

namespace {

constinit unsigned failingOperations = 0;

unsigned bitOf(TestHooks::FileOperation operation) { return 1u << static_cast<int>(operation); }

}    // namespace

namespace TestHooks {

FailingFiles::FailingFiles(FileOperation operation) : previous_(failingOperations) {
    failingOperations |= bitOf(operation);
}
FailingFiles::~FailingFiles() { failingOperations = previous_; }

bool isFailing(FileOperation operation) { return failingOperations & bitOf(operation); }

}    // namespace TestHooks
