/*
 * Copies the outcome of a finished match into the one MainPlayer, and passes parts of it on to Lua
 * scripts and the UI. ApplyLeagueProgress() chooses by league type, and the longer cases have a
 * function of their own, which checks the optional part of the answer before it reads it. Old
 * scores are swapped out as the new ones go in, so an answer should be applied once: a second pass
 * would find no change in score, and would overwrite the earlier qualifying scores with the
 * current ones. A drill also decides here which screen the player sees next.
 */
#include "client/session/match/LeagueProgress.h"

#include <algorithm>
#include <utility>

#include "base/Debug.h"
#include "client/account/MainPlayer.h"
#include "client/halltables/PractiseConfig.h"
#include "client/platform/LoginIDManager.h"
#include "client/script/LuaComponent.h"
#include "client/script/LuaScriptMgr.h"
#include "client/script/LuaTool.h"
#include "client/ui/CatchAndLog.h"
#include "client/ui/UIManager.h"
#include "matchcore/config/ConfigManager.h"
#include "schema/msg/MatchResults.h"
#include "schema/msg/Standings.h"
#include "stage/objects/SceneObject.h"

namespace hc {

namespace {

// In the awards of a drill, these two ids aren't goods, but the player's points before and after the match.
constexpr uint32_t kPointsBefore = 99999;
constexpr uint32_t kPointsAfter = 100000;

// Callers may dereference the part only after this has returned true. It works for any type that
// converts explicitly to bool, which is why the return needs the cast.
template <class Part>
bool Has(const Part& part, std::string_view name) {
    if (!part) Debug::LogWarningFormat("ProcessGameResult resp.{0} is null", name);
    return static_cast<bool>(part);
}

// The messages and the account's records are unrelated types that merely share these three field
// names, hence the template.
template <class Standing, class Part>
void CopyCounts(Standing& standing, const Part& part) {
    standing.race_times = part.race_times;
    standing.win_times = part.win_times;
    standing.max_winning_streak = part.max_winning_streak;
}

// Sets the score, and returns by how much it has changed.
int32_t Replace(uint32_t& score, uint32_t now) {
    // The subtraction is unsigned and may wrap, but the cast restores the sign. From 1500 to 1480
    // it yields 4294967276, which becomes -20.
    return static_cast<int32_t>(now - std::exchange(score, now));
}

void TellClub(uint32_t contribution) {
    const LuaTable club = ScriptTable("MyCorpsCtrl");
    if (!club) {
        Debug::LogError(
            "Cant find Global LuaTable MyCorpsCtrl!Check whether its required in common.lua  and file exists!");
        return;
    }
    CatchAndLog([&] {
        // The script function gets no argument, so the new value must be in the table before the
        // call.
        club["info"].table().Set("contribution", contribution);
        const LuaFunction update = club["UpdateMyContribution"].function();
        if (!update) Debug::LogError("MyCorpsCtrl has no function UpdateMyContribution.");
        update.Call();
    });
}

// Shows a popup with the last goods among the awards. The popup then leads to the practice court. Without goods, opens
// the practice court immediately.
void ShowDrillAwards(const std::vector<msg::KeyValueData>& awards) {
    // Points into `awards`, so it's valid only while the caller's list exists. Each later match
    // replaces it: with goods 7 (value 3) and then 8 (value 2), the popup gets 8 and 2. Entries
    // with value 0 don't count as goods.
    const msg::KeyValueData* goods = nullptr;
    for (const msg::KeyValueData& award : awards) {
        if (award.id == kPointsBefore) {
            Debug::LogFormat("======比赛前的积分(*100): {0}", award.value);
        } else if (award.id == kPointsAfter) {
            Debug::LogFormat("======比赛后的积分(*100): {0}", award.value);
        } else if (award.value != 0) {
            goods = &award;
        }
    }
    const SceneObject* const popup = goods ? UIManager::Current()->CreateUI("Prefab/GUI/GoodsAcquirePopup") : nullptr;
    if (const LuaComponent* const script = popup ? popup->GetComponent<LuaComponent>() : nullptr) {
        script->Set("jumpToPractise", true);
        script->CallMethod("SetGoodsData", goods->id, goods->value);
        return;
    }
    // Also reached if the popup couldn't be created or has no script, so that the player still
    // gets out of the drill.
    const LuaTable parameters = LuaTool::CreateLuaTable();
    parameters.Set("nextShowUI", "UIPracticeCourt");
    CallScript("jumpToUI", msg::LeagueType::LT_PRACTISE, nullptr, parameters);
}

void ApplyPractice(MainPlayer& account, const msg::ExitGameResp& resp) {
    // Comes before the check of the part, so the tutorial changes nothing here and logs no
    // warning.
    if (resp.match_type == msg::MatchType::MT_GAMEGUIDE1ON1) return;
    if (!Has(resp.practice, "practice")) {
        // A drill ends here. The tutorial ends by itself, and leads on to the choice of a captain.
        if (resp.match_type == msg::MatchType::MT_SPECALTRIN) ShowDrillAwards({});
        return;
    }
    const uint32_t id = resp.practice->id;
    const PractiseData* const row = ConfigManager::GetConfig<PractiseConfig>()->GetConfig(id);
    // Only a drill with is_activity 1 is recorded, and only if the player has succeeded, so that he can try a failed
    // one again. ShowDrillAwards() is called after every drill, because it leads him out of the match.
    if (!row || row->is_activity != 1 || resp.result != 0) return ShowDrillAwards({});
    // The account is updated before any screen opens, so a screen that reads it finds the drill
    // completed.
    account.SetPractiseCompleted(id, true);
    account.SetFirstPractiseCompleted(id, true);
    account.practice_cd = resp.practice->time;
    if (LoginIDManager::GetFirstPractice(id) != 1) LoginIDManager::SetFirstPractice(id);
    ShowDrillAwards(resp.awards);
}

// The score is a field of the account itself, while the rest belongs to the ladder record. Both
// the record and the answer's part must exist, or neither is touched. So a result of 0 can mean an
// unchanged score or that nothing was applied.
int32_t ApplyLadder(MainPlayer& account, const msg::ExitGameResp& resp) {
    if (!account.pvpLadderInfo || !Has(resp.regular, "regular")) return 0;
    const int32_t delta = Replace(account.pvpLadderScore, resp.regular->score);
    account.pvpLadderInfo->league_info = resp.regular->league_info;
    CopyCounts(*account.pvpLadderInfo, *resp.regular);
    TellClub(resp.contribution);
    return delta;
}

int32_t ApplyChallenge(MainPlayer& account, const msg::ExitGameResp& resp) {
    if (!account.qualifying_new) Debug::LogWarning("ProcessGameResult the account has no qualifying_new");
    if (!account.qualifying_new || !Has(resp.challenge, "challenge")) return 0;
    const msg::EndChallengeResp& part = *resp.challenge;
    msg::QualifyingNewInfo& standing = *account.qualifying_new;
    const int32_t delta = Replace(standing.score, part.score);
    // The best score never falls. With a score of 900 and a best of 1000, a new score of 950
    // returns 50 and leaves the best at 1000.
    standing.max_score = std::max(standing.max_score, part.score);
    CopyCounts(standing, part);
    standing.winning_streak = part.winning_streak;
    standing.grade_awards = part.grade_awards;
    Debug::LogFormat("Challenge score:{0} ranking:{1}", part.score, part.ranking);
    return delta;
}

void ApplyQualifying(MainPlayer& account, const msg::ExitGameResp& resp) {
    if (!Has(resp.qualifying, "qualifying")) return;
    const msg::EndQualifyingResp& part = *resp.qualifying;
    // Keeps the score from before the match: if 1200 was stored and 1230 arrives, the previous
    // score becomes 1200 and the current one 1230. The scream score below works the same way.
    account.QualifyingNewerPreScore = std::exchange(account.QualifyingNewerScore, part.normal_score);
    account.set_QualifyingNewerScoreAfterScream(part.score);
    account.QualifyingNewerScreamInfo = Hold(part.scream_info);
    account.QualifyingNewerPreScreamScore = std::exchange(account.QualifyingNewerScreamScore, part.scream_score);
    Debug::LogFormat("结算的天梯分数是:preScore:{0},curScore:{1},scoreAfterScream:{2},screamScore:{3}",
                     account.QualifyingNewerPreScore, part.normal_score, part.score, part.scream_score);
    // The scores above are fields of the account and are updated even without this record. The
    // statistics and the club's contribution are skipped along with it.
    if (!account.QualifyingNewerInfo) return;

    msg::QualifyingNewerInfo& standing = *account.QualifyingNewerInfo;
    standing.league_info = part.league_info;
    CopyCounts(standing, part);
    standing.grade_awards = part.grade_awards;
    standing.grade_awards_flag = part.grade_awards_flag;
    standing.combo_win = part.combo_win;
    standing.max_history_score = part.max_history_score;
    standing.mvp_times = part.mvp_times;
    standing.is_star = part.is_star;
    standing.league_awards_flag = part.league_extra_score;
    account.qualifyingStatsInfo = Hold(part.qualifying_stats_info);
    TellClub(resp.contribution);
}

}  // namespace

std::optional<int32_t> ApplyLeagueProgress(const msg::ExitGameResp& resp) {
    using enum msg::LeagueType;
    MainPlayer& account = MainPlayer::Instance();
    switch (resp.league_type) {
        case LT_PRACTISE:
            ApplyPractice(account, resp);
            return 0;
        case LT_CAREER:
            if (Has(resp.career, "career or resp.career.chapters")) account.ChangeChaptersData(resp.career->chapters);
            return 0;
        case LT_REGULAR:
            return ApplyLadder(account, resp);
        case LT_CHALLENGE:
            return ApplyChallenge(account, resp);
        case LT_QUALIFYING:
            ApplyQualifying(account, resp);
            return 0;
        // These leagues have nothing to store, but they return 0 rather than nullopt, because they
        // are known.
        case LT_ENTERTAINMENT:
        case LT_ROOM:
        case LT_CLONEFIGHT:
            return 0;
        case LT_WEEKMATCH:
            // Three leagues share this part of the answer, and only the league type decides which
            // field of the account receives it. If it's missing, the old value stays, without a
            // warning.
            if (resp.week) account.set_weekMatchInfo(Hold(resp.week->info));
            return 0;
        case LT_TEMPMATCH:
            if (resp.week) account.set_tempMatchInfo(Hold(resp.week->info));
            return 0;
        case LT_MONTHMATCH:
            if (resp.week) account.set_monthMatchInfo(Hold(resp.week->info));
            return 0;
        default:
            return std::nullopt;
    }
}

}  // namespace hc
