// Awards for what a player has reached: stars in a chapter of the career, levels of his club, and ranks. Each is paid
// once, when the player requests it. So an account also gets the awards that it reached before they were paid.
#include <algorithm>

#include "base/Find.h"
#include "schema/msg/Awards.h"
#include "schema/msg/Career.h"
#include "schema/msg/Leagues.h"
#include "schema/msg/Notices.h"
#include "standin/Tables.h"
#include "standin/platform/RequestHandlers.h"

namespace hc::standin {

namespace {

using enum msg::ErrorID;

// An award for stars: where the tables have its price and its pack, and where the account says that it is paid.
struct StarAward {
    uint32_t cfg::ChapterConfig::*stars;
    uint32_t cfg::ChapterConfig::*pack;
    uint32_t msg::ChapterProto::*isPaid;
};

// In the order of `award_type`, which counts from 1.
constexpr StarAward kStarAwards[] = {
    {&cfg::ChapterConfig::bronze_value, &cfg::ChapterConfig::bronze_award, &msg::ChapterProto::is_bronze_awarded},
    {&cfg::ChapterConfig::silver_value, &cfg::ChapterConfig::silver_award, &msg::ChapterProto::is_silver_awarded},
    {&cfg::ChapterConfig::gold_value, &cfg::ChapterConfig::gold_award, &msg::ChapterProto::is_gold_awarded}};

void PayStars(RequestContext& context, const msg::GetChapterStarAward& request, msg::GetChapterStarAwardResp& answer) {
    answer.award_type = request.award_type;
    const cfg::ChapterConfig& row =
        OrRefuse(context.tables.career.chapterConfig.Find(request.chapter_id), ERROR_CONFIGURATION);
    auto& chapter = OrRefuse(FindBy(context.account.extra().chapters, &msg::ChapterProto::id, request.chapter_id),
                             CAREER_CHAPTER_LOCK);
    if (request.award_type < 1 || request.award_type > std::size(kStarAwards)) throw Refusal(INVALID_OPERATION);
    const StarAward& award = kStarAwards[request.award_type - 1];
    if (chapter.*award.isPaid != 0 || chapter.star_num < row.*award.stars) throw Refusal(INVALID_OPERATION);
    chapter.*award.isPaid = 1;
    context.account.Give(OpenPack(context, row.*award.pack));
}

void PayLevel(RequestContext& context, const msg::GetLevelAwardReq& request, msg::GetLevelAwardResp& answer) {
    answer.level = request.level;
    const TeamLevelData& row =
        OrRefuse(context.tables.teamLevels.TeamLevelDatas.Find(request.level), ERROR_CONFIGURATION);
    std::vector<msg::KeyValueData>& paid = context.account.extra().level_award_state;
    if (row.award_id == 0 || request.level > context.account.info.level ||
        FindBy(paid, &msg::KeyValueData::id, request.level))
        throw Refusal(INVALID_OPERATION);
    paid.push_back({.id = request.level, .value = 1});
    answer.awards = OpenPack(context, row.award_id);
    context.account.Give(answer.awards);
}

// Pays the awards of all ranks that the player has reached in any season.
void PayRanks(RequestContext& context, const msg::GetQualifyingNewerGradesAwardsReq&,
              msg::GetQualifyingNewerGradesAwardsResp& answer) {
    msg::QualifyingNewerInfo& standing = *context.account.info.qualifying_newer;
    std::vector<uint32_t>& paid = standing.grade_awarded_flag;
    for (const QualifyingNewerConfig::Grade& grade : context.tables.ranks.grades) {
        const bool isReached = grade.awardpack_id != 0 && grade.score <= standing.max_history_score;
        if (!isReached || std::ranges::count(paid, grade.sub_section) > 0) continue;
        paid.push_back(grade.sub_section);
        const Account::Awards awards = OpenPack(context, grade.awardpack_id);
        answer.awards.insert(answer.awards.end(), awards.begin(), awards.end());
    }
    if (answer.awards.empty()) throw Refusal(INVALID_OPERATION);
    answer.grade_awarded_flag = paid;
    context.account.Give(answer.awards);
}

}  // namespace

void AddAwardAnswers(Platform& platform) {
    using enum msg::MsgID;
    platform.Answer(GetChapterStarAwardID, GetChapterStarAwardRespID, PayStars);
    platform.Answer(GetLevelAwardReqID, GetLevelAwardRespID, PayLevel);
    platform.Answer(GetQualifyingNewerGradesAwardsReqID, GetQualifyingNewerGradesAwardsRespID, PayRanks);
}

}  // namespace hc::standin
