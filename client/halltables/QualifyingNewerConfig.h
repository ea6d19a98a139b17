// The grades of ranked play. A row is one star: stars make a sub-section, and sub-sections a section, such as bronze.
// Rows stand in ascending order of their first score, and are never sorted.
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

// The scream score fills with fine play, and can save a star or add one.
struct ScreamScore {
    uint32_t score_protect = 0, score_addStar = 0;
    std::string stageshare;  // the picture behind a shared result
};

class QualifyingNewerConfig : public ConfigBase {
public:
    using Grade = cfg::QualifyingNewerConfig;

    QualifyingNewerConfig();

    // By score. Below all grades a score still has the first; only a table without grades has none.
    const Grade* GetGrade(uint32_t score) const;
    const Grade* GetPrevGrade(uint32_t score) const;
    const Grade* GetNextGrade(uint32_t score) const;       // or the last
    const Grade* GetNextSubSection(uint32_t score) const;  // or the last
    // Both ends included, from the side of `pre` to the side of `last`.
    std::vector<const Grade*> GetGradeBetweenScores(uint32_t pre, uint32_t last) const;

    // By section and sub-section. A miss is logged.
    const Grade* GetFirstGrade(uint32_t section) const;
    const Grade* GetFirstSubGrade(uint32_t subSection) const;
    const Grade* GetGradeBySubSection(uint32_t subSection) const;
    const Grade* GetAwardIdBySubSec(uint32_t id) const;
    uint32_t GetMaxStarNum(uint32_t section) const;

    // The ends
    const Grade* GetMRTGrade() const;  // the highest
    uint32_t MaxSubSection() const;
    uint32_t MinSubSection() const;
    uint32_t MaxScore() const { return maxScore; }
    uint32_t MinBloodBronzeScore() const { return m_minBloodBronzeScore; }

    // By sub-section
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
