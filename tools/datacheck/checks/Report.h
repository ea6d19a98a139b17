// The problems in the game's content, each with the place where an author can fix it.
#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

#include "base/Format.h"

namespace hc::datacheck {

struct SourceLocation {
    std::string file;  // with its extension
    size_t line = 0;   // counted from 1; 0 for the whole file
    std::string column;

    std::string ToString() const;
};

struct Problem {
    SourceLocation place;
    std::string text;

    std::string ToString() const { return Format("{0}: {1}", place, text); }
};

class Report {
public:
    template <class... Args>
    void Add(SourceLocation place, std::string_view pattern, const Args&... args) {
        problems.push_back({std::move(place), Format(pattern, args...)});
    }
    size_t CountIn(std::string_view file) const;

    std::vector<Problem> problems;
};

}  // namespace hc::datacheck
