// Helpers for lists of grades that are sorted by their first score, in ascending order.
#pragma once

#include <algorithm>
#include <cstdint>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "matchcore/config/TableReader.h"

namespace hc {

// Returns the number of grades whose first score is at most `score`. The first `granted` grades always count.
template <class Grade>
size_t GradesReached(const std::vector<Grade>& grades, uint32_t score, size_t granted = 0) {
    size_t reached = std::min(granted, grades.size());
    while (reached < grades.size() && grades[reached].score <= score) ++reached;
    return reached;
}

// Returns the grade before the one that `score` is in; nullptr if there is none.
template <class Grade>
const Grade* PreviousGrade(const std::vector<Grade>& grades, uint32_t score) {
    const size_t reached = GradesReached(grades, score);
    return reached < 2 ? nullptr : &grades[reached - 2];
}

// Returns the first grade above `score`, or else the last one. nullptr if there are no grades.
template <class Grade>
const Grade* NextGrade(const std::vector<Grade>& grades, uint32_t score) {
    return grades.empty() ? nullptr : &grades[std::min(GradesReached(grades, score), grades.size() - 1)];
}

// Reads a table of seasons. The tour and ranked play have the same columns.
template <class Season>
void ReadSeasons(std::string_view text, OrderedMap<uint32_t, Season>& seasons) {
    static const TableReader<Season> kColumns = {
        {"season", &Season::season},
        {"start_time", &Season::start_time},
        {"end_time", &Season::end_time},
    };
    if (HasRows(text))
        kColumns.Read(text, [&](const Season& season) { seasons.InsertOrAssign(season.season, season); });
}

}  // namespace hc
