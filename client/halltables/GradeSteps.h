// Walks over a list of grades that stands in ascending order of their first scores.
#pragma once

#include <algorithm>
#include <cstdint>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "matchcore/config/TableReader.h"

namespace hc {

// How many grades the score has reached, of which some may be granted whatever it is.
template <class Grade>
size_t GradesReached(const std::vector<Grade>& grades, uint32_t score, size_t granted = 0) {
    size_t reached = std::min(granted, grades.size());
    while (reached < grades.size() && grades[reached].score <= score) ++reached;
    return reached;
}

// The grade before the one that the score is in; none in the first.
template <class Grade>
const Grade* PreviousGrade(const std::vector<Grade>& grades, uint32_t score) {
    const size_t reached = GradesReached(grades, score);
    return reached < 2 ? nullptr : &grades[reached - 2];
}

// The first grade above the score, or else the last.
template <class Grade>
const Grade* NextGrade(const std::vector<Grade>& grades, uint32_t score) {
    return grades.empty() ? nullptr : &grades[std::min(GradesReached(grades, score), grades.size() - 1)];
}

// Both tables of grades have their seasons in the same form.
template <class Season>
void ReadSeasons(std::string_view text, OrderedMap<uint32_t, Season>& seasons) {
    static const TableReader<Season> kColumns = {
        {"season", &Season::season},
        {"start_time", &Season::start_time},
        {"end_time", &Season::end_time},
    };
    if (HasRows(text)) kColumns.Read(text, [&](const Season& season) { seasons.InsertLast(season.season, season); });
}

}  // namespace hc
