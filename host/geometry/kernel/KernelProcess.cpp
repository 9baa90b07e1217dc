#include "host/geometry/kernel/KernelProcess.h"

#include <dlfcn.h>
#include <fcntl.h>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <csignal>
#include <cstring>
#include <filesystem>
#include <memory>
#include <mutex>
#include <utility>

#include "host/base/Diagnostics.h"
#include "host/geometry/solids/Solids.h"

namespace {

// The path of the program "solid-kernel", which is in the folder of this library. Determined when the library is
// loaded: its path may be relative, and the working directory may change later.
const std::filesystem::path program = [] {
    Dl_info library{};
    std::error_code problem;
    dladdr(reinterpret_cast<const void*>(&cutInKernel), &library);
    return std::filesystem::absolute(library.dli_fname ? library.dli_fname : "", problem)
        .replace_filename("solid-kernel");
}();

// Starts the program, with the socket as its standard input. It gets no signals or keystrokes meant for this process.
// Returns 0 or an error number.
int spawn(int socket, pid_t& process) {
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_adddup2(&files, socket, STDIN_FILENO);
    posix_spawn_file_actions_addopen(&files, STDOUT_FILENO, "/dev/null", O_WRONLY, 0);
#ifndef QUORBIN_SANITIZE    // sanitizers write their reports to standard error
    posix_spawn_file_actions_adddup2(&files, STDOUT_FILENO, STDERR_FILENO);
#endif
    posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);

    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID | POSIX_SPAWN_SETSIGMASK | POSIX_SPAWN_SETSIGDEF);
    sigset_t signals;
    sigemptyset(&signals);
    posix_spawnattr_setsigmask(&attributes, &signals);
    sigfillset(&signals);
    posix_spawnattr_setsigdefault(&attributes, &signals);

    std::string name = program.string();
    char* const arguments[] = {name.data(), nullptr};
    const int problem = posix_spawn(&process, name.c_str(), &files, &attributes, arguments, environ);
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&files);
    return problem;
}

// Moves a file descriptor above those of the standard streams. If the process was started without standard output, the
// next file that it opens gets the descriptor of that stream, and would receive everything that is printed.
void moveAboveStandardFiles(int& file) {
    if (file > STDERR_FILENO) return;
    const int oldFile = std::exchange(file, fcntl(file, F_DUPFD_CLOEXEC, STDERR_FILENO + 1));
    close(oldFile);
}

}    // namespace

class KernelProcess {
public:
    // Returns null if the program can't be started.
    static std::unique_ptr<KernelProcess> start() {
        int sockets[2];
        pid_t process = 0;
        int problem = socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, sockets) ? errno : 0;
        if (!problem) {
            for (int& socket : sockets) moveAboveStandardFiles(socket);
            problem = spawn(sockets[1], process);
            close(sockets[1]);
            if (problem) close(sockets[0]);
        }
        if (!problem) return std::unique_ptr<KernelProcess>(new KernelProcess(sockets[0], process));
        dbgWarn(DbgSeverity::Serious, "The solid kernel \"%s\" can't be started: %s", program.c_str(),
                std::strerror(problem));
        return nullptr;
    }

    ~KernelProcess() {
        close(socket_);
        if (!isOurs()) return;    // after a fork, the program belongs to the parent process
        killProgram();
        while (waitpid(process_, nullptr, 0) < 0 && errno == EINTR) {}
    }
    KernelProcess(const KernelProcess&) = delete;

    // Returns false in a forked copy of the process that started the program.
    bool isOurs() const { return owner_ == getpid(); }

    // These functions return false if the program has ended, or was killed because it didn't respond.
    bool sendRequest(std::span<const char> request, std::chrono::microseconds limit) {
        const KernelRequestHead head{request.size(), limit};
        return send({reinterpret_cast<const char*>(&head), sizeof head}) && send(request);
    }
    bool receiveAnswers(std::span<KernelAnswer> answers) {
        return sendRequest({}, {}) && std::ranges::all_of(answers, [&](KernelAnswer& answer) {
                   if (!receive({reinterpret_cast<char*>(&answer.head), sizeof answer.head})) return false;
                   answer.bytes.resize(answer.head.size);
                   return receive(answer.bytes);
               });
    }

private:
    KernelProcess(int socket, pid_t process) : socket_(socket), process_(process) {
        const timeval timeout{kCheckInterval, 0};
        for (const int option : {SO_RCVTIMEO, SO_SNDTIMEO})
            setsockopt(socket_, SOL_SOCKET, option, &timeout, sizeof timeout);
    }

    bool isStopped() const {
        siginfo_t state{};
        return waitid(P_PID, process_, &state, WSTOPPED | WNOHANG | WNOWAIT) == 0 && state.si_pid == process_;
    }

    // Kills the program, even if it was stopped. Does nothing if it has already been reaped, because its id may then
    // belong to another process.
    void killProgram() {
        siginfo_t state{};
        if (waitid(P_PID, process_, &state, WEXITED | WNOHANG | WNOWAIT) == 0) kill(process_, SIGKILL);
    }

    // Sends or receives all bytes, however few each call transfers.
    template <class Bytes, class Transfer>
    bool transferAll(Bytes bytes, const Transfer& transfer) {
        for (int silentSeconds = 0; !bytes.empty();) {
            const ssize_t size = transfer(socket_, bytes.data(), bytes.size(), MSG_NOSIGNAL);
            if (size > 0) {
                bytes = bytes.subspan(size);
                continue;
            }
            if (size < 0 && errno == EINTR) continue;
            if (size == 0 || errno != EAGAIN) return false;
            // The program limits its own time, so a long silence means that it was stopped or hangs.
            silentSeconds += kCheckInterval;
            if (silentSeconds < kLongestSilence && !isStopped()) continue;
            killProgram();
            return false;
        }
        return true;
    }
    bool send(std::span<const char> bytes) { return transferAll(bytes, ::send); }
    bool receive(std::span<char> bytes) { return transferAll(bytes, ::recv); }

    static constexpr int kCheckInterval = 3, kLongestSilence = 60;    // seconds
    const int socket_;
    const pid_t process_, owner_ = getpid();
};

namespace {

// Kernels that are running but not in use.
class IdleKernels {
public:
    std::unique_ptr<KernelProcess> acquire() {
        const std::lock_guard lock(mutex_);
        std::erase_if(kernels_, [](const auto& kernel) { return !kernel->isOurs(); });
        if (kernels_.empty()) return nullptr;
        std::unique_ptr<KernelProcess> kernel = std::move(kernels_.back());
        kernels_.pop_back();
        return kernel;
    }
    void release(std::unique_ptr<KernelProcess> kernel) {
        const std::lock_guard lock(mutex_);
        kernels_.push_back(std::move(kernel));
    }

private:
    std::mutex mutex_;
    std::vector<std::unique_ptr<KernelProcess>> kernels_;
};

IdleKernels& getIdleKernels() {
    static IdleKernels idle;
    return idle;
}

std::atomic<bool> isKernelUnavailable = false;

}    // namespace

bool lacksSolidKernel() { return isKernelUnavailable; }

KernelRequests::KernelRequests() = default;
KernelRequests::~KernelRequests() {
    if (kernel_ && numUnanswered_ == 0) getIdleKernels().release(std::move(kernel_));
}

bool KernelRequests::send(std::span<const char> request, std::chrono::microseconds limit) {
    if (!kernel_) kernel_ = getIdleKernels().acquire();
    if (!kernel_) kernel_ = KernelProcess::start();
    if (!kernel_) return false;
    ++numUnanswered_;
    return kernel_->sendRequest(request, limit);
}

std::vector<KernelAnswer> KernelRequests::receiveAnswers() {
    std::vector<KernelAnswer> answers(numUnanswered_);
    if (numUnanswered_ == 0) return answers;
    if (kernel_->receiveAnswers(answers)) isKernelUnavailable = false;
    else answers.clear(), kernel_.reset();
    numUnanswered_ = 0;
    return answers;
}

KernelAnswer cutInKernel(std::span<const char> request, std::chrono::microseconds limit) {
    // The kernel may have been killed since the last cut.
    for (int attempt = 0; attempt < 2; ++attempt) {
        KernelRequests requests;
        if (!requests.send(request, limit)) continue;
        std::vector<KernelAnswer> answers = requests.receiveAnswers();
        if (!answers.empty()) return std::move(answers.front());
    }
    isKernelUnavailable = true;
    return {{.size = 0, .outcome = KernelOutcome::Failed, .signal = 0, .spent = {}}, {}};
}
