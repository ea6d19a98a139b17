// MainPlayer: progress in the special modes and in ranked play.
#include "client/account/MainPlayer.h"

#include "client/account/AccountScriptTables.h"
#include "client/account/CustomPlayerPrefs.h"
#include "client/net/Links.h"
#include "schema/ids/MsgID.h"
#include "schema/msg/Account.h"
#include "schema/msg/Leagues.h"
#include "schema/msg/Standings.h"

namespace hc {

namespace {

// Keeps the account's progress in the special modes and drives the notice that a new season has
// begun. The mode counters live in records that may be absent: a getter then gives 0 and a setter
// does nothing. For the season, InitPassQualifyingNewerSeason decides whether to ask the platform
// for last season's figures, OnQueryLastSeasonResp holds the answer, and MarkLastSeasonSeen stores
// the season number so that the same season isn't asked about again.
constexpr const char* kSeasonBegun = "SeasonBegun";  // preference: the last season whose start the player has seen

// Gives 0 both for a missing standing and for a season numbered 0, so callers can't tell the two
// apart.
int32_t ThisSeason() {
    const auto& standing = MainPlayer::Instance().QualifyingNewerInfo;
    return standing ? static_cast<int32_t>(standing->season) : 0;
}

}  // namespace

// A key that was never stored reads as 1, the lowest level that SetBullFightCompleteByClient
// accepts.
int32_t MainPlayer::GetHard(const char* key) const {
    return CustomPlayerPrefs::GetInt(_accountID, key, 1);
}

void MainPlayer::SetHard(const char* key, int32_t hard) {
    CustomPlayerPrefs::SetInt(_accountID, key, hard);
}

void MainPlayer::SetBullFightTimes(uint32_t fightTimes) {
    if (BullFight) BullFight->times = fightTimes;
}

void MainPlayer::SetBullFightCompleteByClient() {
    const int32_t hard = BullFightHard();
    // Levels count from 1 and the list from 0, so level 3 sets complete[2]. Level 0 or a level
    // past the end changes nothing.
    if (BullFight && hard >= 1 && hard <= std::ssize(BullFight->complete))
        BullFight->complete[static_cast<size_t>(hard - 1)] = 1;
}

uint32_t MainPlayer::PvpRunTimes() const {
    return RaceInfo ? RaceInfo->run_times : 0;
}

void MainPlayer::set_PvpRunTimes(uint32_t times) {
    if (RaceInfo) RaceInfo->run_times = times;
}

uint32_t MainPlayer::PvpPointBuyTimes() const {
    return RaceInfo ? RaceInfo->reset_times : 0;
}

void MainPlayer::set_PvpPointBuyTimes(uint32_t times) {
    if (RaceInfo) RaceInfo->reset_times = times;
}

void MainPlayer::set_QualifyingNewerScoreAfterScream(uint32_t score) {
    // Must run before the assignment: the field still holds the old score here, and afterwards
    // both arguments would be equal.
    Announce(OnQualifyNewerScoreChanged, _QualifyingNewerScoreAfterScream, score);
    _QualifyingNewerScoreAfterScream = score;
}

void MainPlayer::ResetQualifyingNewGrades(const std::vector<uint32_t>& gl) {
    if (qualifying_new) qualifying_new->grade_awards = gl;
}

void MainPlayer::InitPassQualifyingNewerSeason() {
    constexpr uint32_t kNoLastSeason = 0, kAlreadyShown = 2;
    const uint32_t show = QualifyingNewerInfo ? QualifyingNewerInfo->show_last_season : kNoLastSeason;
    // With show_last_season at 1 this is true; at 0, at 2 or without a standing it is false.
    QualifyingNewerBegin = show != kNoLastSeason && show != kAlreadyShown;
    constexpr int32_t kNone = -1;  // not 0, because the first season may have the number 0
    // The flag above stays true even when this returns because the stored season equals the
    // current one; only the request is skipped.
    if (!QualifyingNewerBegin || CustomPlayerPrefs::GetInt(_accountID, kSeasonBegun, kNone) == ThisSeason()) return;
    Links& links = Links::Instance();
    // The handler is registered before the request goes out, so the answer can't arrive with
    // nobody listening.
    m_lastSeasonAnswer =
        links.platHandler.RegisterHandler(msg::MsgID::QualifyingNewerSeasonStatsRespID, [this](const PackPtr& pack) {
            OnQueryLastSeasonResp(pack->Deserialize<msg::QualifyingNewerSeasonStatsResp>());
        });
    links.SendToPlatform(msg::MsgID::QualifyingNewerSeasonStatsReqID, msg::QualifyingNewerSeasonStatsReq());
}

void MainPlayer::OnQueryLastSeasonResp(const msg::QualifyingNewerSeasonStatsResp& answer) {
    NewSeasonStatsInfo = Hold(answer.season_stats);
    // One answer is enough, so the registration made for this request ends here.
    m_lastSeasonAnswer.Remove();
}

void MainPlayer::MarkLastSeasonSeen() {
    CustomPlayerPrefs::SetInt(_accountID, kSeasonBegun, ThisSeason());
    NewSeasonStatsInfo.reset();
}

void MainPlayer::set_weekMatchInfo(SharedRecord<msg::WeekMatchInfo> info) {
    // Needs m_scriptTables to exist, as do the two setters below.
    AccountScriptTables::Replace(_weekMatchInfo, std::move(info), m_scriptTables->weekMatch);
}

void MainPlayer::set_tempMatchInfo(SharedRecord<msg::WeekMatchInfo> info) {
    AccountScriptTables::Replace(_tempMatchInfo, std::move(info), m_scriptTables->tempMatch);
}

void MainPlayer::set_monthMatchInfo(SharedRecord<msg::WeekMatchInfo> info) {
    AccountScriptTables::Replace(_monthMatchInfo, std::move(info), m_scriptTables->monthMatch);
}

int64_t MainPlayer::GetRankDataLastTimeByType(const std::string& rank_type) const {
    const int64_t* time = RankDataReqTimesDic.Find(rank_type);
    // -1 means that no time was stored for this type, which keeps a stored 0 distinct.
    return time ? *time : -1;
}

void MainPlayer::SetRankDataLastTimeByType(const std::string& rank_type, int64_t time) {
    RankDataReqTimesDic.InsertOrAssign(rank_type, time);
}

}  // namespace hc
