/*
 * Forks the test and joins both sides with a pipe: the child writes its output into it, and the
 * test reads it. Listen() is the sole reader and appends each piece to m_said. Await() searches
 * that text line by line from m_heard on, while Join() reads until the pipe closes and then
 * collects the exit status. All waiting is against a deadline on Clock::Seconds().
 */
#include "tests/rig/Process.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <poll.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cstdio>
#include <iostream>
#include <thread>
#include <utility>

#include "base/Clock.h"
#include "base/Errors.h"
#include "base/Files.h"
#include "base/Format.h"
#include "tests/rig/TestClient.h"

namespace hc {

Process::Process(const std::function<void()>& work) {
    std::array<int, 2> ends{};
    // Text still in the buffers would be copied by fork() and could then be printed by both
    // processes.
    std::fflush(nullptr);
    if (pipe(ends.data()) != 0 || (m_id = fork()) < 0) throw Error("Can't start another process.");
    m_output = FileHandle(ends[0]);
    // The pipe reports its end only when nobody holds the writing end, so the test's copy must not
    // outlive this constructor.
    const FileHandle input(ends[1]);
    fcntl(input.get(), F_SETPIPE_SZ, 1 << 20);  // otherwise the process would block while the test reads from another
    if (m_id != 0) return;

    prctl(PR_SET_PDEATHSIG, SIGKILL);
    dup2(input.get(), STDOUT_FILENO);
    dup2(input.get(), STDERR_FILENO);
    // _exit() doesn't flush buffers, so anything that stdout still held would be lost.
    std::setvbuf(stdout, nullptr, _IONBF, 0);
    EXPECT_NO_THROW(work());
    _exit(testing::Test::HasFailure() ? 1 : 0);
}

Process::Process(const std::string& program, std::vector<std::string> arguments)
    : Process([&] {
        std::string path = ProgramFolder() / program;
        std::vector<char*> list = {path.data()};
        for (std::string& argument : arguments) list.push_back(argument.data());
        list.push_back(nullptr);
        // execv() returns only if it fails. The Error then ends in EXPECT_NO_THROW() above, and
        // the child exits with 1.
        execv(path.c_str(), list.data());
        throw Error(Format("Can't start {0}.", path));
    }) {}

void Process::Say(std::string_view line) {
    std::cout << line << std::endl;
}

bool Process::Listen(double until, const CallSite& caller) {
    pollfd wait = {m_output.get(), POLLIN, 0};
    // After the deadline this is 0, so poll() still accepts output that has already arrived.
    const int milliseconds = std::max(0, static_cast<int>((until - Clock::Seconds()) * 1000));
    if (poll(&wait, 1, milliseconds) <= 0)
        throw Error(Format("{0}: A process has timed out. Its output:\n{1}", caller.ToText(), m_said));
    std::array<char, 4096> buffer;
    const ssize_t count = read(m_output.get(), buffer.data(), buffer.size());
    if (count <= 0) return false;
    const std::string_view news(buffer.data(), static_cast<size_t>(count));
    m_said += news;
    if (playtestSettings().printsLog) std::cout << news << std::flush;
    return true;
}

std::string Process::Await(std::string_view words, double seconds, CallSite caller) {
    const double until = Clock::Seconds() + seconds;
    do {
        for (size_t end = 0; (end = m_said.find('\n', m_heard)) != m_said.npos;) {
            // Lines that don't match are used up too. With "a\nREADY 5\nx", Await("READY ")
            // returns "5" and leaves m_heard at 10; "x" waits for its line break.
            const size_t begin = std::exchange(m_heard, end + 1);
            const std::string line = m_said.substr(begin, end - begin);
            if (line.starts_with(words)) return line.substr(words.size());
        }
    } while (Listen(until, caller));
    throw Error(
        Format("{0}: A process has ended without printing \"{1}\". Its output:\n{2}", caller.ToText(), words, m_said));
}

void Process::Join(double seconds, CallSite caller) {
    for (const double until = Clock::Seconds() + seconds; Listen(until, caller);) {
    }
    int status = 0;
    // Clearing m_id keeps the destructor from signalling a process that is already collected.
    waitpid(std::exchange(m_id, 0), &status, 0);
    if (status != 0) throw Error(Format("{0}: A process has failed. Its output:\n{1}", caller.ToText(), m_said));
}

void Process::Suspend(double seconds) const {
    kill(m_id, SIGSTOP);
    std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
    kill(m_id, SIGCONT);
}

void Process::Kill() {
    if (m_id <= 0) return;
    kill(m_id, SIGKILL);
    waitpid(std::exchange(m_id, 0), nullptr, 0);
}

}  // namespace hc
