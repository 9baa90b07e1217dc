// The program of the solid kernel. Each cut runs in a new copy of this process. So a cut can't damage later ones, and
// results don't depend on earlier ones.
#include <fcntl.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <sys/time.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <deque>
#include <thread>
#include <utility>

#include "host/geometry/kernel/KernelProcess.h"
#include "host/geometry/kernel/program/KernelCut.h"

namespace {

constexpr int kHostSocket = STDIN_FILENO;    // a socket, for both directions
// Sanitizers make cuts about ten times as slow, so these get more time.
#ifdef QUORBIN_SANITIZE
constexpr int kSlowness = 10;
#else
constexpr int kSlowness = 1;
#endif

template <class Bytes, class Transfer>
bool transferAll(Bytes bytes, int file, const Transfer& transfer) {
    while (!bytes.empty()) {
        const ssize_t size = transfer(file, bytes.data(), bytes.size());
        if (size <= 0) return false;
        bytes = bytes.subspan(size);
    }
    return true;
}
bool readAll(int file, std::span<char> bytes) { return transferAll(bytes, file, ::read); }
bool writeAll(int file, std::span<const char> bytes) { return transferAll(bytes, file, ::write); }

// Makes the system end this process after the limit. A limit of 0 removes an earlier one.
void limitTime(__itimer_which clock, std::chrono::microseconds limit) {
    const itimerval value{{0, 0}, {limit.count() / 1'000'000, limit.count() % 1'000'000}};
    setitimer(clock, &value, nullptr);
}

// Makes one cut, writes the resulting solid to `output`, and ends this process, which was started for the cut.
[[noreturn]] void cutAndEnd(std::span<const char> request, std::chrono::microseconds limit, int output) {
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    limitTime(ITIMER_PROF, kSlowness * limit);
    limitTime(ITIMER_REAL, std::chrono::seconds(30));    // in case the kernel deadlocks
    std::vector<char> answer;
    try {
        if (answerKernelRequest(request, answer)) _exit(1);
    } catch (...) {
        _exit(1);
    }
    limitTime(ITIMER_PROF, {});
    _exit(writeAll(output, answer) ? 0 : 1);
}

// Makes cuts in parallel, as many at a time as there are processors.
class Workers {
public:
    void start(std::span<const char> request, std::chrono::microseconds limit) {
        if (running_.size() == std::max(1u, std::thread::hardware_concurrency())) finishFirst();
        int ends[2];
        if (pipe2(ends, O_CLOEXEC)) endWithoutWorkers();
        const pid_t process = fork();
        if (process < 0) endWithoutWorkers();
        if (process == 0) cutAndEnd(request, limit, ends[1]);
        close(ends[1]);
        running_.push_back({process, ends[0]});
    }

    // Returns the answers in the order of their requests.
    std::vector<KernelAnswer> finishAll() {
        while (!running_.empty()) finishFirst();
        return std::exchange(answers_, {});
    }

private:
    struct Worker {
        pid_t process;
        int output;
    };

    // Ends the program, because it can't start a worker. The host tries again, and reports a missing kernel if that
    // fails, too.
    [[noreturn]] static void endWithoutWorkers() { _exit(1); }

    // Waits for the oldest cut, and stores its answer.
    void finishFirst() {
        const auto [process, output] = running_.front();
        running_.pop_front();
        KernelAnswer& answer = answers_.emplace_back(
            KernelAnswer{{.size = 0, .outcome = KernelOutcome::Failed, .signal = 0, .spent = {}}, {}});
        char buffer[64 * 1024];
        for (ssize_t size; (size = read(output, buffer, sizeof buffer)) > 0;)
            answer.bytes.insert(answer.bytes.end(), buffer, buffer + size);
        close(output);
        answer.head.size = answer.bytes.size();

        int status = 0;
        rusage usage{};
        if (wait4(process, &status, 0, &usage) != process) return;
        const int signal = WIFSIGNALED(status) ? WTERMSIG(status) : 0;
        const bool isOverTime = signal == SIGPROF || signal == SIGALRM;
        answer.head.signal = isOverTime ? 0 : signal;
        answer.head.outcome = isOverTime    ? KernelOutcome::TookTooLong
                              : status == 0 ? KernelOutcome::Done
                                            : KernelOutcome::Failed;
        for (const timeval& time : {usage.ru_utime, usage.ru_stime})
            answer.head.spent +=
                (std::chrono::seconds(time.tv_sec) + std::chrono::microseconds(time.tv_usec)) / kSlowness;
    }

    std::deque<Worker> running_;
    std::vector<KernelAnswer> answers_;
};

// Makes the system kill this process if memory runs out, and not the one with the user's building.
void markAsFirstToKill() {
    const int file = open("/proc/self/oom_score_adj", O_WRONLY | O_CLOEXEC);
    if (file < 0) return;
    [[maybe_unused]] const ssize_t written = write(file, "1000", 4);
    close(file);
}

}    // namespace

int main() {
    markAsFirstToKill();
    prctl(PR_SET_DUMPABLE, 0);    // no core dumps of crashed cuts
    if (chdir("/")) return 1;
    Workers workers;
    // Answers requests until the host closes the connection or has ended.
    for (KernelRequestHead head; readAll(kHostSocket, {reinterpret_cast<char*>(&head), sizeof head});) {
        if (head.size) {
            std::vector<char> request(head.size);
            if (!readAll(kHostSocket, request)) break;
            workers.start(request, head.limit);
            continue;
        }
        for (const KernelAnswer& answer : workers.finishAll()) {
            const std::span head(reinterpret_cast<const char*>(&answer.head), sizeof answer.head);
            if (!writeAll(kHostSocket, head) || !writeAll(kHostSocket, answer.bytes)) _exit(0);
        }
    }
    _exit(0);
}
