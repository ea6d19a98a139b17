// Runs a part of a test in another process, which sends lines of text to the test. The destructor kills the process.
// Don't create one while the test has other threads, because the constructor forks.
#pragma once

#include <sys/types.h>

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "client/net/sockets/FileHandle.h"
#include "tests/rig/CallSite.h"

namespace hc {

class Process {
public:
    // Runs `work` in a new process. The process fails if an expectation in it fails, or if `work` throws.
    explicit Process(const std::function<void()>& work);
    // Runs another program, which must be in the same folder as this one.
    Process(const std::string& program, std::vector<std::string> arguments);
    ~Process() { Kill(); }

    // Sends a line to the test. Call this inside the process.
    static void Say(std::string_view line);
    // Waits for a line that begins with these words, and returns the rest of it. If the process ends or the time is up
    // before, throws Error with everything that the process has sent.
    std::string Await(std::string_view words, double seconds, CallSite caller = {});
    // Waits until the process ends. If it fails or the time is up, throws Error with everything that it has sent.
    void Join(double seconds, CallSite caller = {});
    // Suspends the process for this time, like a laptop that is shut.
    void Suspend(double seconds) const;
    // Ends the process without notice, like a phone whose battery is empty.
    void Kill();

private:
    // Reads what the process sends. Returns false if it has closed its output. `until` is a time of Clock::Seconds().
    bool Listen(double until, const CallSite& caller);

    pid_t m_id = 0;
    FileHandle m_output;
    std::string m_said;
    size_t m_heard = 0;  // how much of m_said Await() has read
};

}  // namespace hc
