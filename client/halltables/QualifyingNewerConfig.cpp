/*
 * Loads the three tables of ranked play and answers questions about score, section and
 * sub-section. While the grades are read, the same pass also derives the highest score, the star
 * count of each section and one special threshold, so those values depend on that read. Lookups by
 * score and the shortcuts to the first or last row rely on the order of `grades`; lookups by
 * number search for a match. The values for a sub-section come from maps that a separate file
 * fills.
 */
#include "client/halltables/QualifyingNewerConfig.h"

#include <algorithm>

#include "base/Find.h"
#include "client/halltables/GradeSteps.h"
#include "client/halltables/TableCells.h"

namespace hc {

using Grade = QualifyingNewerConfig::Grade;

QualifyingNewerConfig::QualifyingNewerConfig() {
    RegisterFile("QualifyingNewer", [this](std::string_view text) { ReadGrades(text); });
    RegisterFile("QualifyingNewerSeason", [this](std::string_view text) { ReadSeasons(text, seasons); });
    RegisterFile("QualifyingNewerSubGrade", [this](std::string_view text) { ReadSubSections(text); });
}

void QualifyingNewerConfig::ReadGrades(std::string_view text) {
    using Row = Grade;
    // Two headings differ from the names of their fields: "subsection_name" fills sub_league_icon,
    // and "word_effect" fills dan_word_effect.
    static const TableReader<Row> kColumns = {
        {"section", &Row::section},
        {"sub_section", &Row::sub_section},
        {"star", &Row::star},
        {"score", &Row::score},
        {"title", &Row::title},
        {"icon", &Row::icon},
        {"icon_small", &Row::icon_small},
        {"upgrade_score", &Row::upgrade_score},
        {"award_id", &Row::award_id},
        {"award_icon", &Row::award_icon},
        {"awardpack_id", &Row::awardpack_id},
        {"combo", &Row::combo},
        {"team_ai", &Row::team_ai},
        {"enemy_ai", &Row::enemy_ai},
        {"subsection_name", &Row::sub_league_icon},
        {"word_effect", &Row::dan_word_effect},
        {"show_rule", &Row::show_rule},
        {"beyond_percent", AllowThousandsSeparators(Lenient(&Row::beyond_percent))},
    };
    if (!HasRows(text)) return;
    kColumns.Read(text, [this](const Grade& grade) {
        // This score is picked up in passing and stays 0 if the table has no such row.
        if (grade.section == 2 && grade.sub_section == 2 && grade.star == 1) m_minBloodBronzeScore = grade.score;
        grades.push_back(grade);
        // Each row overwrites the entry of its section, so the last row decides: stars 1, 2 and 3
        // in this order leave 3. A section whose rows end with a lower star would get that lower
        // number.
        maxStarNum.InsertOrAssign(grade.section, grade.star);
        maxScore = std::max(maxScore, grade.score);
    });
}

void QualifyingNewerConfig::ReadSubSections(std::string_view text) {
    // Row adds the two cells that ScreamScore has no field for. Storing a Row in `screamScores`
    // keeps only its ScreamScore part.
    struct Row : ScreamScore {
        uint32_t grade = 0;
        std::string show_grade;
    };
    // A stageshare cell of "0" stands for no image and is stored as an empty string, so
    // GetShareBg() then returns a pointer to an empty string, not nullptr.
    static const TableReader<Row> kColumns = {
        {"grade", Strict(&Row::grade)},
        {"show_grade", &Row::show_grade},
        {"Screamscore_protect", Strict(&Row::score_protect)},
        {"Screamscore_addstar", Strict(&Row::score_addStar)},
        {"stageshare", [](Row& row, std::string_view cell) { row.stageshare = cell == "0" ? "" : cell; }},
    };
    if (!HasRows(text)) return;
    kColumns.Read(text, [this](const Row& row) {
        inviteRange.InsertUnique(row.grade, row.show_grade);
        screamScores.InsertUnique(row.grade, row);
    });
}

// The callers check this before they use front(), back() or an index, which are undefined for an
// empty vector.
bool QualifyingNewerConfig::HasGrades() const {
    if (grades.empty()) m_noGrades.Complain("The table QualifyingNewer has no grades.");
    return !grades.empty();
}

const Grade* QualifyingNewerConfig::GetGrade(uint32_t score) const {
    // The last argument makes the count at least 1, so a score below the first grade gives index 0
    // instead of wrapping around. This is valid only because HasGrades() has ruled out an empty
    // table.
    return HasGrades() ? &grades[GradesReached(grades, score, 1) - 1] : nullptr;
}

const Grade* QualifyingNewerConfig::GetPrevGrade(uint32_t score) const {
    return OrWarn(PreviousGrade(grades, score), "【配置问题】未找到对应条件数据 score ： {0}", score);
}

const Grade* QualifyingNewerConfig::GetNextGrade(uint32_t score) const {
    return NextGrade(grades, score);
}

const Grade* QualifyingNewerConfig::GetNextSubSection(uint32_t score) const {
    const Grade* own = GetGrade(score);
    if (!own) return nullptr;
    // Walks up one star at a time until the sub-section changes. If sub-section 4 has stars at
    // 100, 120 and 140, and sub-section 5 starts at 160, a score of 130 belongs to the star at
    // 120, and the walk goes through 140 to return the one at 160.
    const Grade* next = GetNextGrade(own->score);
    while (next->sub_section == own->sub_section) {
        const Grade* further = GetNextGrade(next->score);
        // At the top, GetNextGrade() keeps returning the last grade. Without this check the loop
        // would never end there.
        if (further->score <= next->score) break;
        next = further;
    }
    return next;
}

std::vector<const Grade*> QualifyingNewerConfig::GetGradeBetweenScores(uint32_t pre, uint32_t last) const {
    std::vector<const Grade*> between;
    for (const Grade& grade : grades) {
        // The rows ascend by score, so no later row can be in the range either.
        if (grade.score > std::max(pre, last)) break;
        if (grade.score >= std::min(pre, last)) between.push_back(&grade);
    }
    // The loop collects in ascending order whichever bound is higher. With grades at 100, 200 and
    // 300, a call with `pre` 300 and `last` 100 returns them as 300, 200, 100.
    if (pre >= last) std::ranges::reverse(between);
    return between;
}

const Grade* QualifyingNewerConfig::GetFirstGrade(uint32_t section) const {
    return OrWarn(FindBy(grades, &Grade::section, section),
                  "【配置问题】QualifyingNewerConfig section={0} 没有被找到, 配置文件[QualifyingNewer]", section);
}

const Grade* QualifyingNewerConfig::GetFirstSubGrade(uint32_t subSection) const {
    return OrWarn(FindBy(grades, &Grade::sub_section, subSection),
                  "【配置问题】QualifyingNewerConfig subSection={0} 没有被找到, 配置文件[QualifyingNewer]", subSection);
}

const Grade* QualifyingNewerConfig::GetGradeBySubSection(uint32_t subSection) const {
    return OrWarn(FindBy(grades, &Grade::sub_section, subSection),
                  "排位赛段位配置中不包含此子段位，请查看配置,子断位为:{0}", subSection);
}

const Grade* QualifyingNewerConfig::GetAwardIdBySubSec(uint32_t id) const {
    return OrWarn(FindBy(grades, &Grade::sub_section, id),
                  "【配置问题】grades中没有找到数据的sub_section属性 == {0}, 配置文件[QualifyingNewer]", id);
}

uint32_t QualifyingNewerConfig::GetMaxStarNum(uint32_t section) const {
    return ValueOr(maxStarNum.Find(section));
}

const Grade* QualifyingNewerConfig::GetMRTGrade() const {
    return HasGrades() ? &grades.back() : nullptr;
}

uint32_t QualifyingNewerConfig::MaxSubSection() const {
    // Takes the number from the last row without a search, so sub-section numbers must rise along
    // with the scores. MinSubSection() relies on the same order for the first row.
    return HasGrades() ? grades.back().sub_section : 0;
}

uint32_t QualifyingNewerConfig::MinSubSection() const {
    return HasGrades() ? grades.front().sub_section : 0;
}

const std::string* QualifyingNewerConfig::GetInviteLimit(uint32_t grade) const {
    return OrWarn(inviteRange.Find(grade),
                  "【配置问题】QualifyingNewerConfig grade={0} 没有被找到，配置文件[QualifyingNewerTeamRegular]",
                  grade);
}

// GetProtectScreamScore(), GetAddStarScreamScore() and GetShareBg() share this lookup. The warning
// for an unknown sub-section is logged here, so they only have to handle nullptr.
const ScreamScore* QualifyingNewerConfig::FindScreamScore(uint32_t grade) const {
    return OrWarn(screamScores.Find(grade),
                  "【配置问题】无法获取 grade={0} 尖叫指数配置，配置文件[QualifyingNewerTeamRegular]", grade);
}

uint32_t QualifyingNewerConfig::GetProtectScreamScore(uint32_t grade) const {
    return ValueOr(FindScreamScore(grade), &ScreamScore::score_protect);
}

uint32_t QualifyingNewerConfig::GetAddStarScreamScore(uint32_t grade) const {
    return ValueOr(FindScreamScore(grade), &ScreamScore::score_addStar);
}

const std::string* QualifyingNewerConfig::GetShareBg(uint32_t grade) const {
    return MemberOf(FindScreamScore(grade), &ScreamScore::stageshare);
}

}  // namespace hc
