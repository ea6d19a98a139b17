// A piece of a test in a process of its own, which talks to the test in lines. It ends with this object at the latest.
// The test must have no other thread when it makes one.
#pragma once

#include <sys/types.h>

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "client/net/sockets/FileHandle.h"

namespace hc {

class Process {
public:
    // A failed expectation or an exception in there makes it fail.
    explicit Process(const std::function<void()>& work);
    // A program from beside the running one.
    Process(const std::string& program, std::vector<std::string> arguments);
    ~Process() { Kill(); }

    // Inside: one line for the test.
    static void Say(std::string_view line);
    // What follows these words in the next line that begins with them. Throws Error, with all that the process has
    // said, when it ends or that time passes first.
    std::string Await(std::string_view words, double seconds);
    // Waits for its end, and throws likewise unless all went well.
    void Join(double seconds);
    // Stands still for so long, like a laptop that is shut.
    void Sleep(double seconds) const;
    // Without a word, like a phone whose battery is empty.
    void Kill();

private:
    // False at the end of what it says.
    bool Listen(double until);

    pid_t m_id = 0;
    FileHandle m_output;
    std::string m_said;
    size_t m_heard = 0;  // of it, up to here
};

}  // namespace hc
