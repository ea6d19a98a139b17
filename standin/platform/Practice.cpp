// Practice matches. For a drill, the platform announces a match that has only the player's data and the drill's id. The
// client supplies the rest. The client starts all other practice matches by itself, and only reports their results.
#include <utility>

#include "base/Find.h"
#include "schema/KeyValues.h"
#include "schema/msg/Rooms.h"
#include "standin/Tables.h"
#include "standin/platform/Matches.h"
#include "standin/platform/RequestHandlers.h"
#include "standin/platform/Scoreboard.h"

namespace hc::standin {

namespace {

constexpr uint32_t kGuidedOneOnOne = 1;  // id of the guided one-on-one match in PracticePveConfig

template <class Record>
Record& RecordOf(std::vector<Record>& records, uint32_t id) {
    Record* known = FindBy(records, &Record::id, id);
    return known ? *known : records.emplace_back(Record{.id = id});
}

// Saves the result of a drill. Its awards are given only when the player passes it for the first time.
void SettleDrill(const PractiseData& drill, RequestContext& context, const Outcome& outcome,
                 msg::ExitGameResp& answer) {
    answer.result = Code(msg::ErrorID::MATCH_LOSE);
    answer.practice = msg::EndPracticeResp{.id = drill.ID};
    if (!outcome.report.practice || outcome.report.practice->goal_times < drill.num_complete) return;
    answer.result = Code(msg::ErrorID::SUCCESS);
    msg::PracticeInfo& record = RecordOf(context.account.extra().practice, drill.ID);
    if (!record.complete) answer.awards = ToList(drill.awards);
    record.finished = record.complete = 1;
}

}  // namespace

void StartDrill(RequestContext& context, Matches& matches, const msg::PractiseMatchReq& request) {
    const PractiseData& drill =
        OrRefuse(context.tables.drills.configs.Find(request.specil_train_practise_id), msg::ErrorID::INVALID_OPERATION);
    const msg::MatchDetailData match{
        .match_type = msg::MatchType::MT_SPECALTRIN,
        .league_type = msg::LeagueType::LT_PRACTISE,
        .role_players = {Matches::PlayerDataOf(context.account, {context.account.info.captain}, true)}};
    matches.Announce(match, std::bind_front(SettleDrill, drill),
                     msg::MatchDiffDetailData{.practise = msg::PractiseDiffData{.practise_id = drill.ID}});
}

// Saves the result of a match that the client has started by itself. Clients can send such results as often as they
// like, so only the first win earns anything.
void SettleOwnPractice(RequestContext& context, const msg::ExitGameReq& report, msg::ExitGameResp& answer) {
    FillScoreboard(answer, {.role_players = {Matches::PlayerDataOf(context.account, {}, true)}}, report);
    if (report.match_type != msg::MatchType::MT_GAMEGUIDE1ON1) return;
    msg::PracticePveInfo& record = RecordOf(context.account.extra().practice_pve, kGuidedOneOnOne);
    record.race_times = 1;
    answer.practice1v1.emplace();
    const bool hasWon = answer.home_score > answer.away_score;
    if (!hasWon) answer.result = Code(msg::ErrorID::MATCH_LOSE);
    if (!hasWon || std::exchange(record.win_times, 1) != 0) return;
    const PracticePveData* row = context.tables.practiceMatches.configs.Find(kGuidedOneOnOne);
    if (row && row->awardpack != 0) answer.awards = OpenPack(context, row->awardpack);
    context.account.Give(answer.awards);
}

}  // namespace hc::standin
