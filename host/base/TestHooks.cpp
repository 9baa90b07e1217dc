#include "host/base/TestHooks.h"

namespace {

constinit unsigned failingOperations = 0;

unsigned bitOf(TestHooks::FileOperation operation) { return 1u << static_cast<int>(operation); }

}    // namespace

namespace TestHooks {

FailingFileOperation::FailingFileOperation(FileOperation operation) : previousFailingOperations_(failingOperations) {
    failingOperations |= bitOf(operation);
}
FailingFileOperation::~FailingFileOperation() { failingOperations = previousFailingOperations_; }

bool isFailing(FileOperation operation) { return failingOperations & bitOf(operation); }

}    // namespace TestHooks
