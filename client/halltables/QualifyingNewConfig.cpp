/*
 * Loads the tour's two tables and answers lookups on their rows. The constructor only registers a
 * reader for each file, so `grades` and `seasons` stay empty until those readers run. Lookups by
 * score use the helpers from GradeSteps.h, while lookups by number need an exact match and log a
 * warning without one.
 */
#include "client/halltables/QualifyingNewConfig.h"

#include "base/Find.h"
#include "client/halltables/GradeSteps.h"
#include "client/halltables/TableCells.h"

namespace hc {

QualifyingNewConfig::QualifyingNewConfig() {
    RegisterFile("TourNew", [this](std::string_view text) { ReadGrades(text); });
    RegisterFile("TourNewSeason", [this](std::string_view text) { ReadSeasons(text, seasons); });
}

void QualifyingNewConfig::ReadGrades(std::string_view text) {
    using Row = Grade;
    static const TableReader<Row> kColumns = {
        {"section", &Row::section},
        {"score", &Row::score},
        {"title", &Row::title},
        {"star", &Row::star},
        {"icon", &Row::icon},
        {"icon_small", &Row::icon_small},
        {"upgrade_score", &Row::upgrade_score},
        {"mail_id", &Row::mail_id},
        {"award_id", &Row::award_id},
        {"award_icon", &Row::award_icon},
        {"opponentAI", &Row::opponentAI},
    };
    if (HasRows(text)) kColumns.Read(text, [this](const Grade& grade) { grades.push_back(grade); });
}

const QualifyingNewConfig::Grade* QualifyingNewConfig::GetGrade(uint32_t score) const {
    // `reached` is a count, so with 3 grades reached the current one is grades[2]. Zero has to be
    // caught first, because 0 - 1 would wrap around in size_t and index far outside the vector.
    const size_t reached = GradesReached(grades, score);
    return reached == 0 ? nullptr : &grades[reached - 1];
}

const QualifyingNewConfig::Grade* QualifyingNewConfig::GetPrevGrade(uint32_t score) const {
    return PreviousGrade(grades, score);
}

const QualifyingNewConfig::Grade* QualifyingNewConfig::GetNextGrade(uint32_t score) const {
    return NextGrade(grades, score);
}

const QualifyingNewConfig::Grade* QualifyingNewConfig::getGradeConfigByGrade(int32_t idx) const {
    // int64_t holds every int32_t and uint32_t value, so an `idx` of -1 stays -1 and can't match
    // section 4294967295.
    return OrWarn(FindBy(grades, &Grade::section, int64_t{idx}), "no grade data found with section {0}", idx);
}

uint32_t QualifyingNewConfig::GetMaxStarNum(uint32_t section) const {
    return ValueOr(maxStarNum.Find(section));
}

const cfg::QualifyingNewSeasonConfig* QualifyingNewConfig::GetSeason(uint32_t ID) const {
    return OrWarn(seasons.Find(ID), "没有找到ID: {0}对应的数据, from 配置文件[TourNewSeason]", ID);
}

}  // namespace hc
