#include "app/Interruption.h"

#include <fcntl.h>
#include <sys/resource.h>
#include <unistd.h>

#include <csignal>
#include <string_view>

#include "host/base/TempFolders.h"

namespace {

constexpr int kExitCode = 128 + SIGINT;    // what shells expect
volatile std::sig_atomic_t wasInterrupted = false;

// These call nothing but the system, as signal handlers must.
[[noreturn]] void endAtOnce(int) {
    FileUtil::removeTempFolders();
    ::_exit(kExitCode);
}
void stopWriting(int) {
    if (wasInterrupted) endAtOnce(0);
    wasInterrupted = true;
    constexpr std::string_view kText = "\nquorbin: interrupted\n";
    [[maybe_unused]] const auto written = ::write(STDERR_FILENO, kText.data(), kText.size());
    // Complaints about files that can't be written would only puzzle the user.
    ::dup2(::open("/dev/null", O_WRONLY), STDERR_FILENO);

    rlimit largestFile{};
    ::getrlimit(RLIMIT_FSIZE, &largestFile);
    largestFile.rlim_cur = 0;
    ::setrlimit(RLIMIT_FSIZE, &largestFile);
    ::alarm(3);
}

}  // namespace

void stopTidilyWhenInterrupted() {
    std::signal(SIGXFSZ, SIG_IGN);    // sent for each write that fails
    std::signal(SIGALRM, endAtOnce);
    struct sigaction stop{};
    stop.sa_handler = stopWriting;
    stop.sa_flags = SA_RESTART;
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) {
        struct sigaction before{};
        ::sigaction(signal, nullptr, &before);
        const bool isIgnored = before.sa_handler == SIG_IGN;    // in the background, or under nohup
        if (!isIgnored) ::sigaction(signal, &stop, nullptr);
    }
}

bool CancelledByInterruption::onProgress(const AString&, double) { return !wasInterrupted; }

int exitCodeAfterInterruption(int exitCode) { return wasInterrupted ? kExitCode : exitCode; }
