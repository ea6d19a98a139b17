#include <algorithm>
#include <optional>
#include <utility>

#include "base/Debug.h"
#include "client/account/MainPlayer.h"
#include "client/common/GlobalConst.h"
#include "client/common/ISessionControl.h"
#include "client/common/Texts.h"
#include "client/net/Links.h"
#include "client/script/LuaScriptMgr.h"
#include "client/session/Client.h"
#include "client/session/IMatchPresenter.h"
#include "client/session/NetworkManager.h"
#include "client/session/login/PlatNetwork.h"
#include "client/session/match/LeagueProgress.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/session/match/MatchReplayer.h"
#include "client/session/match/ResultHelperEx.h"
#include "client/session/match/ResultScreen.h"
#include "client/session/match/SyncCheck.h"
#include "client/session/match/TurnController.h"
#include "client/ui/CatchAndLog.h"
#include "client/ui/UIManager.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/MatchStateMachine.h"
#include "matchcore/engine/MatchTracer.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/states/StoppageStates.h"
#include "matchcore/players/Player.h"
#include "schema/Converter.h"
#include "schema/msg/MatchEntry.h"
#include "schema/msg/MatchResults.h"
#include "stage/play/Scenes.h"

namespace hc {

namespace {

using core::conv::Converter;
using msg::ErrorID;
using enum msg::ExitMatchType;

constexpr auto kLatestAnswer = std::chrono::minutes(1);         // after an exit request
constexpr auto kLatestSecondAnswer = std::chrono::seconds(10);  // after the first answer, for each time-out before it

// Returns the text with this key. Its placeholder for a name stays empty, because the name is unknown.
std::string TextOf(std::string_view key) {
    return Format(CommonFunction::GetConstString(key), "");
}

bool IsCheating(const msg::ExitGameResp& resp) {
    const auto result = static_cast<ErrorID>(resp.result);
    return result == ErrorID::ERROR_CHEAT || result == ErrorID::ERROR_CHEAT_OTHER;
}

// Returns whether the platform has refused the result of a match.
bool IsRefused(const msg::ExitGameResp& resp) {
    const auto result = static_cast<ErrorID>(resp.result);
    return result != ErrorID::SUCCESS && result != ErrorID::MATCH_LOSE && !IsCheating(resp);
}

void TraceAnswer(MatchTracer& tracer, const msg::ExitGameResp& resp) {
    tracer.SetExitGameResp({.result = resp.result,
                            .exit_type = static_cast<core::ExitMatchType>(resp.exit_type),
                            .home_score = resp.home_score,
                            .away_score = resp.away_score,
                            .mark_quite_flag = resp.mark_quite_flag,
                            .mark_ai_flag = resp.mark_ai_flag,
                            .home_max_score = resp.home_max_score,
                            .away_max_score = resp.away_max_score});
    if (!IsCheating(resp)) return;
    // Saves the trace, which can prove that a player was honest.
    tracer.Log(TraceType::ExitGameResp, resp.result, resp.exit_type, resp.home_score,
               IM::Number::FromInt(resp.away_score));
    TurnController::Instance().syncCheck()->SaveTraceData();
}

// Returns whether the platform has announced a career match or a drill. Other matches aren't reported if they can't
// begin: between people, that would count as leaving the match.
bool IsCareerMatchOrDrill(const msg::NotifyGameStart* notice) {
    if (!notice || !notice->match_data || notice->match_data->isPvP == 1) return false;
    return notice->match_data->league_type == msg::LeagueType::LT_CAREER ||
           notice->match_data->match_type == msg::MatchType::MT_SPECALTRIN;
}

// Returns whether an answer must lead the player to the hall although this client has no match. That happens if the
// match was called off before the client created it.
bool LeadsToHall(const msg::ExitGameResp& resp) {
    return resp.match_type != msg::MatchType::MT_GAMEGUIDE1ON1 && resp.league_type != msg::LeagueType::LT_PRACTISE &&
           resp.league_type != msg::LeagueType::LT_CAREER &&
           ClientStatus::Instance().curClientState != ClientState::loginLoading &&
           Scenes::Instance().active() != GlobalConst::SCENE_WELCOME;
}

}  // namespace

// ---- asking to leave

// If a match ends because its time is up, the engine may not set `over`. So this function also checks the match's
// state.
bool MatchMsgCenter::isMatchOver() const {
    if (!m_match) return false;
    const auto* const end = dynamic_cast<const MatchStateOver*>(m_match->m_stateMachine->m_curState);
    return m_match->over || (end && end->endingPlaying);
}

const msg::ExitGameReq& MatchMsgCenter::result() {
    if (!m_result) {
        const std::string session = m_notifyGameStart ? m_notifyGameStart->session_id : "";
        m_result = std::make_unique<msg::ExitGameReq>(
            ResultHelperEx::AssembleExitGameReq(MainPlayer::Instance().AccountID(), session, *m_match));
    }
    return *m_result;
}

void MatchMsgCenter::SendMatchResult() {
    if (!m_match) return Debug::LogError("GameMatch is null!");
    if (serverResponsed() || TurnController::Instance().playMode() == TurnPlayMode::Replay) return;
    const msg::ExitGameReq& request = result();
    m_match->tracer->SetExitGameReq(static_cast<core::ExitMatchType>(request.exit_type),
                                    Converter::ToCore(*request.team_data));
    set_phase(MatchPhase::reporting);
    // When the platform is connected again, this function is called again.
    if (!isPlatformHere()) return;
    // If the platform hangs up each time that it receives the result, the client would reconnect forever. So from the
    // fourth time on, a message box offers the player a way out, and the result is sent only after the next time-out.
    ++m_reports > 3 ? OfferLogin() : SendExitGameReq(request);
}

bool MatchMsgCenter::isAnswerExpected() const {
    return phase() == MatchPhase::reporting && m_progress.timeouts() == 0 &&
           !PlatNetwork::Instance().VerifyCDKeyIsNull();
}

void MatchMsgCenter::SendExitGameReq(const msg::ExitGameReq& request) {
    // The log calls the match's result MatchReplayData. This isn't a replay.
    Debug::LogFormat("Send MatchReplayData, LT:{0} MT:{1}", request.league_type, request.match_type);
    const bool isSent = Links::Instance().SendToPlatform(msg::MsgID::ExitGameReqID, request);
    if (isSent) m_unanswered.push_back({request.exit_type, Clock::Now() + kLatestAnswer});
}

// Reports the end of an announced offline match that this client doesn't have. Otherwise the platform would keep the
// player in it.
void MatchMsgCenter::ReportMissingMatch(msg::ExitMatchType how) {
    const msg::NotifyGameStart& notice = *m_notifyGameStart;
    SendExitGameReq({.acc_id = MainPlayer::Instance().AccountID(),
                     .session_id = notice.session_id,
                     .room_id = notice.match_data->room_id,
                     .match_type = notice.match_data->match_type,
                     .league_type = notice.match_data->league_type,
                     .exit_type = how});
}

void MatchMsgCenter::OptionExitMatch() {
    if (!m_match) return BackToHallByMatch(nullptr);
    const auto league = static_cast<msg::LeagueType>(m_match->leagueType());
    const auto type = static_cast<msg::MatchType>(m_match->matchType());
    if (league == msg::LeagueType::LT_CAREER) {
        SendExitGameReq({.acc_id = MainPlayer::Instance().AccountID(),
                         .session_id = "",
                         .room_id = "",
                         .match_type = type,
                         .league_type = league,
                         .exit_type = EMT_OPTION});
    }
    if (type == msg::MatchType::MT_GAMEGUIDE1ON1 || type == msg::MatchType::MT_SPECALTRIN) {
        msg::ExitGameReq request = result();
        request.exit_type = EMT_OPTION;
        SendExitGameReq(request);
    }
    BackToHallByMatch(m_match);
}

void MatchMsgCenter::WaitExitGame() {
    NetworkManager::Current()->CloseGameServerConn();
    if (!m_match && phase() != MatchPhase::none) return GiveUp("STR_PVP_DISCONNECT");
    if (m_match && phase() < MatchPhase::dismissed) set_phase(MatchPhase::dismissed);
}

// ---- ending a match

// Ends the match, and sets its phase to `how`. Closes the connection to the game server, from which nothing more will
// come.
void MatchMsgCenter::End(MatchPhase how) {
    NetworkManager::Current()->CloseGameServerConn();
    StopJoining();
    set_phase(m_match ? how : MatchPhase::none);
}

void MatchMsgCenter::Tell(std::string words, Action goOn, ButtonLabel button) {
    m_box.Open({.words = std::move(words), .onOK = std::move(goOn), .okLabel = std::move(button)});
}

void MatchMsgCenter::GiveUp(std::string_view key) {
    if (phase() >= MatchPhase::failed) return;
    // In these two phases, the platform and the client disagree on whether the player is in a match. Only a new login
    // resolves that.
    const bool isForgotten = phase() == MatchPhase::returning || phase() == MatchPhase::dismissed;
    if (phase() <= MatchPhase::beginning && IsCareerMatchOrDrill(m_notifyGameStart.get())) {
        ReportMissingMatch(EMT_OPTION);
    }
    End(MatchPhase::failed);
    if (TurnController::Instance().playMode() == TurnPlayMode::FastReplay) MatchReplayer::Instance().OnReplayEnd();
    if (!key.empty()) Tell(TextOf(key), isForgotten ? ReturnToLogin : WayToHall());
}

void MatchMsgCenter::OfferLogin() {
    Tell(TextOf("STR_PVP_DISCONNECT"), ReturnToLogin);
}

MatchMsgCenter::Action MatchMsgCenter::WayToHall() {
    return [this] {
        if (!m_match) set_phase(MatchPhase::none);  // the player has read the message
        BackToHallByMatch(m_match);
    };
}

// First lets the hall's scripts return the player to the hall. If the match still exists afterwards, because a script
// has failed or hasn't ended it, this function ends the match and loads the hall.
void MatchMsgCenter::BackToHallByMatch(const GameMatch* match) {
    CatchAndLog([match] {
        if (match) {
            CallScript("GameProcessUtil.ReturnFromMatchOrUISelectRole", static_cast<msg::MatchType>(match->matchType()),
                       static_cast<msg::LeagueType>(match->leagueType()), false);
        } else {
            CallScript("jumpToUI", "UIHall");
        }
    });
    if (!match || Client::Current()->mCurMatch() != match) return;
    Client::Current()->Reset();
    UIManager::Current()->JumpToUI(GlobalConst::SCENE_HALL);
}

// ---- the answer

MatchMsgCenter::PlayedMatch MatchMsgCenter::Describe(const GameMatch& match) {
    const core::MatchDetailData& data = match.config().matchData;
    PlayedMatch description{
        .id = {data.room_id, data.random_seed},
        .kind = {static_cast<msg::LeagueType>(data.league_type), static_cast<msg::MatchType>(data.match_type)}};
    for (const core::PlayerData& person : data.role_players) description.people.insert(person.acc_id);
    for (const Player* player : *match.playerMgr) description.people.insert(player->m_roleInfo.acc_id);
    return description;
}

// Returns whether an exit answer fits an earlier match better than the current one. It doesn't name its match, but its
// statistics may name players. It fits the match in which the most of them took part. If several matches are equal, it
// fits one of its kind, or else the current one. `isAwaited` means that the current match waits for an answer.
bool MatchMsgCenter::FitsEarlierMatchBetter(const msg::ExitGameResp& resp, bool isAwaited) const {
    // Returns how many of the match's players are named, and whether its kind fits.
    const auto compare = [&](const PlayedMatch& match) {
        const auto tookPart = [&](const msg::GameData& line) { return match.people.contains(line.acc_id); };
        const ptrdiff_t named =
            std::ranges::count_if(resp.home_data, tookPart) + std::ranges::count_if(resp.away_data, tookPart);
        return std::pair(named, match.kind == std::pair(resp.league_type, resp.match_type));
    };
    std::pair<ptrdiff_t, bool> current;
    if (m_match) {
        current = compare(Describe(*m_match));
        current.second |= isAwaited;  // some platforms answer with a wrong kind
    } else {
        // An announced match has no result, but the platform may call it off. EMT_OPTION answers a hall script.
        current.second = resp.exit_type == EMT_OPTION || (phase() != MatchPhase::none && resp.exit_type != EMT_END);
    }
    return std::ranges::any_of(m_earlierMatches, [&](const PlayedMatch& each) { return compare(each) > current; });
}

// Returns whether this exit answer responds to a request, and removes that request. The platform may answer every exit
// request, even a repeated one. So call this for each answer, also for one that is then ignored. Otherwise a later
// notification would be mistaken for the answer to a request that has long been answered.
//
// Requests expire, because the answer to one may be lost.
bool MatchMsgCenter::TakeExitRequest(msg::ExitMatchType type) {
    std::erase_if(m_unanswered, [](const ExitRequest& each) { return Clock::Now() > each.expiresAt; });
    const auto request = std::ranges::find(m_unanswered, type, &ExitRequest::type);
    if (request == m_unanswered.end()) return false;
    m_unanswered.erase(request);
    return true;
}

// Returns whether an exit answer is about an earlier match, and must be ignored. The answer to a request may arrive
// when the player is already in the next match. So it counts only if the current match waits for an answer. An answer
// without a request is a notification about the current match, or about an earlier one.
bool MatchMsgCenter::IsForAnEarlierMatch(const msg::ExitGameResp& resp, bool isRequested) const {
    // A player who gives up doesn't wait for an answer.
    const bool isAwaited = (m_result || phase() == MatchPhase::dismissed) && resp.exit_type != EMT_OPTION;
    return (isRequested && !isAwaited) || FitsEarlierMatchBetter(resp, isAwaited);
}

void MatchMsgCenter::ExitGameRespHandler(const PackPtr& pack) {
    const auto resp = pack->Deserialize<msg::ExitGameResp>();
    const auto result = static_cast<ErrorID>(resp.result);
    Debug::LogFormat("ExitGameResp, MatchType: {0}, LeagueType: {1} Result:{2} ExitType:{3}", resp.match_type,
                     resp.league_type, result, resp.exit_type);
    const bool isRequested = TakeExitRequest(resp.exit_type);
    // A verdict on cheating counts whenever it arrives. But another player's doesn't end the next match.
    const bool isVerdict = IsCheating(resp) && (!m_match || result == ErrorID::ERROR_CHEAT);
    // From the second time-out on, every answer counts, so that the result arrives even if it seems to belong to
    // another match, or if the platform refuses it.
    const bool isOverdue = phase() == MatchPhase::reporting && m_progress.timeouts() > 1;
    if (m_answer || (IsForAnEarlierMatch(resp, isRequested) && !isVerdict && !isOverdue)) return;
    if (result == ErrorID::MATCH_SERVER_ERROR) {
        // The platform has failed to handle a request. If that was the match's result, the client sends it again after
        // the time-out. A match that isn't over can't start or continue after this error, so the client gives up.
        if (phase() != MatchPhase::none && phase() < MatchPhase::reporting) GiveUp("STR_PVP_DISCONNECT");
        return;
    }
    // While the platform waits for the other players' results, it may refuse a repeated report. The answer to the first
    // one follows.
    const bool isRepeated = phase() == MatchPhase::reporting && m_reports + m_progress.timeouts() > 1;
    if (IsRefused(resp) && isRepeated && !isOverdue) return;

    m_processQueue.clear();  // the messages after this one are out of date
    // If the result was reported several times, the other answers follow soon, or never. The longer the first one took,
    // the later they come. After a lost connection, there are two reports without a time-out.
    const Clock::Duration latest = Clock::Now() + std::max(m_progress.timeouts(), 1) * kLatestSecondAnswer;
    for (ExitRequest& each : m_unanswered) {
        if (each.type == EMT_END) each.expiresAt = std::min(each.expiresAt, latest);
    }
    End(MatchPhase::answered);
    if (m_match) TraceAnswer(*m_match->tracer, resp);
    if (IsCheating(resp))
        return Tell(TextOf(result == ErrorID::ERROR_CHEAT ? "KICK_CHEAT" : "OTHER_CHEAT"), ReturnToLogin);
    if (m_match) return LeaveAsTold(resp, pack);
    if (LeadsToHall(resp)) BackToHallByMatch(nullptr);
}

void MatchMsgCenter::LeaveAsTold(const msg::ExitGameResp& resp, const PackPtr& pack) {
    const msg::ExitMatchType type = resp.exit_type;
    if (type == EMT_OPTION) return BackToHallByMatch(m_match);
    if (IsRefused(resp)) {
        const auto result = static_cast<ErrorID>(resp.result);
        Debug::LogErrorFormat("Complete section error: {0}", result);
        return Tell(CommonFunction::GetErrorMessage(result), WayToHall());
    }
    if (type == EMT_END && m_match->running) return ShowEnd(resp, pack);

    const bool isCalledOff = type != EMT_FEW_END && type != EMT_OVER_TIME_FAUL;
    const bool isLoading = isCalledOff && Client::Current()->presenter().isLoadingScreenOpen();
    if (isLoading) Debug::Log("handle ExitGameResp while loading");
    const char* const key = isCalledOff           ? "STR_PVP_DISCONNECT"
                            : type == EMT_FEW_END ? "STR_FEW_END"
                                                  : "STR_OVERTIME_FAUL";
    // A match that never began has no ending to show.
    const bool hasEnd = m_match->running && type != EMT_BLANK && !isLoading;
    Tell(TextOf(key), hasEnd ? [this, resp, pack] { ShowEnd(resp, pack); } : WayToHall());
}

// Applies the result, and lets the match end. The match must end even if the result can't be applied.
void MatchMsgCenter::ShowEnd(const msg::ExitGameResp& resp, const PackPtr& pack) {
    if (!m_match || m_answer) return;
    m_box.Close();
    m_answer = std::make_unique<MatchAnswer>(MatchAnswer{resp, pack});
    CatchAndLog([&] {
        const auto league = static_cast<msg::LeagueType>(m_match->leagueType());
        const std::optional<int32_t> delta = ApplyLeagueProgress(resp);
        if (!delta) CallScript("jumpToUI", league);
        if (delta && m_answer) m_answer->scoreDelta = *delta;  // m_answer is nullptr if a script has ended the match
    });
    if (!m_match) return;
    // The others may have played to the end while this client was away. Some servers send no score.
    if (!m_match->over && (resp.home_score > 0 || resp.away_score > 0)) {
        m_match->set_m_homeScore(static_cast<int32_t>(resp.home_score));
        m_match->set_m_awayScore(static_cast<int32_t>(resp.away_score));
    }
    m_match->GameOver();
}

const msg::ExitGameResp* MatchMsgCenter::exitGameResp() const {
    return m_answer ? &m_answer->resp : nullptr;
}

bool MatchMsgCenter::hasLost() const {
    return m_answer && static_cast<ErrorID>(m_answer->resp.result) == ErrorID::MATCH_LOSE;
}

std::optional<bool> MatchMsgCenter::hasWonByForfeit() const {
    if (!m_answer || m_answer->resp.exit_type != EMT_FEW_END) return std::nullopt;
    return !hasLost();
}

int32_t MatchMsgCenter::scoreDelta() const {
    return m_answer ? m_answer->scoreDelta : 0;
}

void MatchMsgCenter::ShowGameResult(bool hasWon) {
    if (!m_answer) return;
    Debug::Log("MatchMsgCenter.ShowGameResult");
    const MatchAnswer answer = *m_answer;  // a copy: the screen's script may end the match, which clears m_answer
    if (!ShowResultScreen(*m_match, answer, hasWon) && m_match) BackToHallByMatch(m_match);
}

}  // namespace hc
