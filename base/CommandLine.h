// A program's arguments, taken one after another. Whatever is wrong with them throws ArgumentError, which RunProgram
// turns into one line and the exit code 2; it also answers --help.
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
    // Takes the next argument if it is this one.
    bool Take(std::string_view option);
    // The next argument, which must be there and be no option.
    std::string_view Text();
    uint32_t Number(uint32_t least, uint32_t most);
    // Refuses what is left.
    void End() const;
    // The next argument is none that the program knows.
    [[noreturn]] void Refuse() const;

private:
    std::vector<std::string_view> m_arguments;
    size_t m_next = 0;
};

// For main(). Any other exception is one line, too, and the exit code 1.
int RunProgram(int count, char** arguments, std::string_view usage, const std::function<int(CommandLine&)>& run);

}  // namespace hc
