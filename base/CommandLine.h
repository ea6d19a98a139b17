// Reads a program's arguments, one after another. Every mistake in them throws ArgumentError. RunProgram prints the
// error as one line, and returns the exit code 2. It also handles --help.
//
//     while (line.HasMore()) {
//         if (line.Take("--quiet")) isQuiet = true;
//         else if (line.Take("--seed")) seed = line.Number(1, 999);
//         else line.Refuse();
//     }
#pragma once

#include <cstdint>
#include <functional>
#include <string_view>
#include <vector>

namespace hc {

class CommandLine {
public:
    explicit CommandLine(std::vector<std::string_view> arguments) : m_arguments(std::move(arguments)) {}

    bool HasMore() const { return m_next < m_arguments.size(); }
    // Returns whether the next argument is `option`, and if so skips it.
    bool Take(std::string_view option);
    // Both return the next argument. They throw ArgumentError if there is none, or if it begins with "--". Number()
    // also throws if the argument isn't a whole number from `least` to `most`.
    std::string_view Text();
    uint32_t Number(uint32_t least, uint32_t most);
    // Throws ArgumentError if any arguments are left.
    void End() const;
    // Throws ArgumentError for the next argument, which the program doesn't know.
    [[noreturn]] void Refuse() const;

private:
    std::vector<std::string_view> m_arguments;
    size_t m_next = 0;
};

// Runs a program, and returns the exit code for main(): 2 after an ArgumentError, 1 after any other exception. Prints
// the exception as one line.
int RunProgram(int count, char** arguments, std::string_view usage, const std::function<int(CommandLine&)>& run);

}  // namespace hc
