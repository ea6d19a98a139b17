// The grades and seasons of the tour. Unlike in ranked play, a score below the first grade has no grade.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"
#include "schema/Namespaces.h"
#include "schema/config/Rankings.h"

namespace hc {

class QualifyingNewConfig : public ConfigBase {
public:
    using Grade = cfg::QualifyingNewConfig;

    QualifyingNewConfig();

    const Grade* GetGrade(uint32_t score) const;
    const Grade* GetPrevGrade(uint32_t score) const;
    const Grade* GetNextGrade(uint32_t score) const;        // the last grade if there is no higher one
    const Grade* getGradeConfigByGrade(int32_t idx) const;  // the first grade of section `idx`
    uint32_t GetMaxStarNum(uint32_t section) const;
    const cfg::QualifyingNewSeasonConfig* GetSeason(uint32_t ID) const;

    std::vector<Grade> grades;
    OrderedMap<uint32_t, cfg::QualifyingNewSeasonConfig> seasons;
    OrderedMap<uint32_t, uint32_t> maxStarNum;  // no table file fills it

private:
    void ReadGrades(std::string_view text);
};

}  // namespace hc
