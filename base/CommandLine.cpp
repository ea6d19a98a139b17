/*
 * Walks through the arguments with one index, which moves when Take() or Text() accepts an
 * argument. Number() relies on Text() for its input, and End() on Refuse() for its error.
 * RunProgram() turns the exceptions into a message and an exit code.
 */
#include "base/CommandLine.h"

#include <algorithm>
#include <iostream>

#include "base/Errors.h"
#include "base/Format.h"
#include "base/ParseNumber.h"

namespace hc {

bool CommandLine::Take(std::string_view option) {
    if (!HasMore() || m_arguments[m_next] != option) return false;
    ++m_next;
    return true;
}

std::string_view CommandLine::Text() {
    if (HasMore() && !m_arguments[m_next].starts_with("--")) return m_arguments[m_next++];
    // The previous argument selects the message: in "--seed --quiet", reading the seed reports
    // that "--seed" needs a value.
    if (m_next > 0 && m_arguments[m_next - 1].starts_with("--")) {
        throw ArgumentError(Format("{0} needs a value.", m_arguments[m_next - 1]));
    }
    Refuse();
}

uint32_t CommandLine::Number(uint32_t least, uint32_t most) {
    const std::string_view text = Text();
    const std::optional<uint32_t> number = ParseNumber<uint32_t>(text);
    if (!number || *number < least || *number > most) {
        throw ArgumentError(Format("'{0}' isn't a whole number from {1} to {2}.", text, least, most));
    }
    return *number;
}

void CommandLine::End() const {
    if (HasMore()) Refuse();
}

void CommandLine::Refuse() const {
    throw ArgumentError(HasMore() ? Format("Unknown argument '{0}'.", m_arguments[m_next]) : "An argument is missing.");
}

int RunProgram(int count, char** arguments, std::string_view usage, const std::function<int(CommandLine&)>& run) {
    // Skips the program's name, so the count must be at least 1. The views point into the caller's
    // arguments.
    const std::vector<std::string_view> given(arguments + 1, arguments + count);
    // Wins wherever it stands, even in the place of an option's value.
    if (std::ranges::find(given, "--help") != given.end()) {
        std::cout << usage;
        return 0;
    }
    // ArgumentError is also a std::exception, so its handler must come first to return 2.
    try {
        CommandLine line(given);
        return run(line);
    } catch (const ArgumentError& error) {
        std::cerr << error.what() << " Try --help.\n";
        return 2;
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}

}  // namespace hc
