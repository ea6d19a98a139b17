/*
 * Turns places into readable text and counts the problems of one file. CountIn() compares names
 * exactly, so it needs the same spelling, extension included, that was given to Add().
 */
#include "tools/datacheck/checks/Report.h"

#include <algorithm>

namespace hc::datacheck {

std::string SourceLocation::ToString() const {
    std::string text = file.empty() ? "All tables together" : file;
    if (line > 0) text += Format(", line {0}", line);
    if (!column.empty()) text += Format(", column {0}", column);
    return text;
}

size_t Report::CountIn(std::string_view file) const {
    return static_cast<size_t>(std::count_if(problems.begin(), problems.end(),
                                             [&](const Problem& problem) { return problem.place.file == file; }));
}

}  // namespace hc::datacheck
