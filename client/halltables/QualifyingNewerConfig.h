// The table of grades in ranked play. Each row is one star. Several stars make a sub-section, and several sub-sections
// make a section, such as bronze. The file must list the rows in ascending order of their first score.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "client/halltables/LogOnce.h"
#include "matchcore/config/ConfigBase.h"
#include "schema/Namespaces.h"
#include "schema/config/Rankings.h"

namespace hc {

// Thresholds of the scream score, which grows with good play: the score that saves a star, and the score that adds a
// star.
struct ScreamScore {
    uint32_t score_protect = 0, score_addStar = 0;
    std::string stageshare;  // background image for sharing a result
};

class QualifyingNewerConfig : public ConfigBase {
public:
    using Grade = cfg::QualifyingNewerConfig;

    QualifyingNewerConfig();

    // Returns the grade of a score. A score below all grades gets the first one. nullptr only if there are no grades.
    const Grade* GetGrade(uint32_t score) const;
    const Grade* GetPrevGrade(uint32_t score) const;
    const Grade* GetNextGrade(uint32_t score) const;       // the last grade if there is no higher one
    const Grade* GetNextSubSection(uint32_t score) const;  // the last grade if there is no higher one
    // Returns the grades whose first score is between `pre` and `last`, both included. They are in descending order if
    // `last` is lower.
    std::vector<const Grade*> GetGradeBetweenScores(uint32_t pre, uint32_t last) const;

    // GetFirstGrade() returns the first grade of a section. The next three functions all return the first grade of a
    // sub-section. All four log a warning and return nullptr for an unknown number.
    const Grade* GetFirstGrade(uint32_t section) const;
    const Grade* GetFirstSubGrade(uint32_t subSection) const;
    const Grade* GetGradeBySubSection(uint32_t subSection) const;
    const Grade* GetAwardIdBySubSec(uint32_t id) const;
    uint32_t GetMaxStarNum(uint32_t section) const;  // 0 for an unknown section

    // Values from the whole table. MinBloodBronzeScore() is the score of the first star in section 2, sub-section 2.
    const Grade* GetMRTGrade() const;  // the highest grade
    uint32_t MaxSubSection() const;
    uint32_t MinSubSection() const;
    uint32_t MaxScore() const { return maxScore; }
    uint32_t MinBloodBronzeScore() const { return m_minBloodBronzeScore; }

    // In these functions, `grade` is the number of a sub-section.
    const std::string* GetInviteLimit(uint32_t grade) const;
    uint32_t GetProtectScreamScore(uint32_t grade) const;
    uint32_t GetAddStarScreamScore(uint32_t grade) const;
    const std::string* GetShareBg(uint32_t grade) const;

    const cfg::QualifyingNewerSeasonConfig* GetSeason(uint32_t ID) const { return seasons.Find(ID); }

    std::vector<Grade> grades;
    OrderedMap<uint32_t, cfg::QualifyingNewerSeasonConfig> seasons;
    OrderedMap<uint32_t, uint32_t> maxStarNum;      // by section
    OrderedMap<uint32_t, std::string> inviteRange;  // by sub-section
    OrderedMap<uint32_t, ScreamScore> screamScores;

private:
    void ReadGrades(std::string_view text);
    void ReadSubSections(std::string_view text);
    bool HasGrades() const;
    const ScreamScore* FindScreamScore(uint32_t grade) const;

    uint32_t maxScore = 0, m_minBloodBronzeScore = 0;
    LogOnce m_noGrades;
};

}  // namespace hc
