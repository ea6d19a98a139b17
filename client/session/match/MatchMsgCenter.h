// Leads a match from its announcement to the return to the hall, phase by phase:
//
//     announcement -> game connection -> entry -> the client creates the match -> loading -> begin -> turns
//                  -> exit request with the result -> exit answer -> result screen, hall or a popup
//
// An offline match goes the same way, through the loop-back link; the client can announce it by itself. The platform's
// messages about matches wait in a queue while a scene or a match loads.
//
// If a phase waits too long, this class asks again, then reconnects, and finally shows a message box that explains the
// problem and offers a way out. The box stays until the match continues or is gone.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/Clock.h"
#include "base/Routine.h"
#include "base/Singleton.h"
#include "client/net/IClientSocket.h"
#include "client/session/Prompts.h"
#include "client/session/match/MatchPhase.h"
#include "schema/Namespaces.h"

namespace zarn::proto::msg {
struct ExitGameReq;
struct ExitGameResp;
struct GameBeginResp;
struct NotifyGameStart;
enum class ExitMatchType : int32_t;
enum class LeagueType : int32_t;
enum class MatchType : int32_t;
}  // namespace zarn::proto::msg

namespace hc {

class GameMatch;
struct MatchAnswer;

class MatchMsgCenter : public Singleton<MatchMsgCenter> {
public:
    using Action = std::function<void()>;

    MatchMsgCenter();
    ~MatchMsgCenter();

    MatchPhase phase() const { return m_progress.phase(); }
    // Call this once a frame with real seconds, even while the match is paused.
    void Update(float seconds);
    // Returns whether a lost connection to the platform must be restored now. An offline match doesn't need it until
    // its end.
    bool needsPlatform() const;
    // Returns whether the match still needs the game server, because more turns could change the result.
    bool needsGameServer() const;
    // Restarts the time-out of the current phase if it waits for this server. Call this when much data arrives.
    void RestartTimeout(NetworkConnType server) { m_progress.RestartTimeout(server); }
    static bool isPlatformHere();  // whether the platform is connected, and has answered the client's EnterPlatReq()

    GameMatch* match() const { return m_match; }
    // Called by Client when it has created a match, or with nullptr when the match ends. Clears the last result;
    // nullptr also clears the announcement.
    void set_match(GameMatch* match);

    // ---- entering
    const msg::NotifyGameStart* notifyGameStart() const { return m_notifyGameStart.get(); }
    void set_notifyGameStart(msg::NotifyGameStart notice);
    // Connects to the server of the announced match: a game server or, for an offline match, the in-process one.
    void ConnectGameServer();
    // Call this when the presenter has loaded the match.
    void OnMatchLoaded();
    // Returns how often a game server has let this client in. After each entry, the server assumes that the player
    // holds neither a direction nor a button. So the client must send again what he still holds.
    uint32_t enterCount() const { return m_enterCount; }

    // ---- leaving
    // Returns whether the match has ended and its last ball has come down, so that no turn can change the result any
    // more.
    bool isMatchOver() const;
    // Sends the result now, or as soon as the platform is connected again. Does nothing for a replay, or if the
    // platform has already answered.
    void SendMatchResult();
    // Leaves the match because the player gives up.
    void OptionExitMatch();
    // Call this when the game server has removed the player from the match. The platform must soon send the reason.
    void WaitExitGame();
    // Ends a match that can't start or continue. Shows the text with this key, and a button that leads out of the
    // match.
    void GiveUp(std::string_view key = "MATCH_NOT_PLAYABLE");
    // Shows a message box whose button leads to the login, because the platform doesn't respond to the match's result.
    // The player may also go on waiting.
    void OfferLogin();
    // Calls the hall's scripts, which return the player to the hall. Ends the match even if the scripts fail.
    static void BackToHallByMatch(const GameMatch* match);

    // ---- the result
    bool matchResultSent() const { return m_result != nullptr; }
    bool serverResponsed() const { return phase() >= MatchPhase::failed; }  // true also if no response will come
    // Returns whether the platform is likely to respond soon to the match's result. Returns false after the first
    // time-out.
    bool isAnswerExpected() const;
    // Returns the platform's response to the match's result; nullptr until a valid response has arrived.
    const msg::ExitGameResp* exitGameResp() const;
    // Returns whether the platform says that the player has lost. If it doesn't, the score decides, because some
    // platforms send SUCCESS to the losers, too. After a draw, both sides may have "lost".
    bool hasLost() const;
    // If too few players were left, the platform decides who has won a match with a level score: returns whether that is
    // the player. Returns nullopt after all other matches.
    std::optional<bool> hasWonByForfeit() const;
    int32_t scoreDelta() const;
    // Opens the result screen. `hasWon` is the verdict that the match itself has shown. It counts only if the platform
    // has answered SUCCESS, because some servers send that to the losers, too.
    void ShowGameResult(bool hasWon = true);

    // ---- messages and events of the connections
    void AddProcessPack(const PackPtr& pack);
    void HandleCreateRoomResp(const PackPtr& pack);
    void OnEnterGameSrv(const PackPtr& pack);
    void HandleGameBeginResp(const PackPtr& pack);
    void HandleLoadProgress(const PackPtr& pack);
    void HandleBroadcast(const PackPtr& pack);
    void HandleOutSync(const PackPtr& pack);
    void OnTurns();
    // Call this when some of the requested turns have arrived, and the server has more.
    void OnMoreTurns();
    // Call this when the last of the requested turns have arrived.
    void OnCaughtUp();
    // Call this when a turn has arrived that doesn't follow the last one.
    void OnTurnsMissing();
    // Call this for every new connection. If it leads to the match's server, asks the server to let the client in.
    void OnGameServerConn(NetworkConnType type);
    // Call this when the platform has let the player in.
    void OnEnterPlat();
    // Clears waiting messages and requests, which aren't meant for the next player.
    void OnLogout();

private:
    // In MatchMsgCenter.cpp: the queue, the time-outs, and the way into a match.
    void set_phase(MatchPhase phase);
    bool isRelayed() const;
    void TellOfWait();
    void UpdateInputBlock();
    void AskAgain();
    void ReadQueue();
    void ProcessPack(const PackPtr& pack);
    bool isAnnouncementDue() const;
    void AwaitAnnouncement(MatchPhase phase, uint32_t countdown);
    void GameStartHandler(msg::NotifyGameStart notice);
    void EnterMatch();
    Routine JoinGame(msg::NotifyGameStart notice);
    void StopJoining();
    bool CreateMatch(const msg::NotifyGameStart& notice);
    void AskToBegin();
    void HandleBegin(const msg::GameBeginResp& resp);
    void BeginMatch(const msg::GameBeginResp& resp);
    void AskForTurns();

    // In MatchMsgCenterExit.cpp: the way out of a match.
    const msg::ExitGameReq& result();
    void SendExitGameReq(const msg::ExitGameReq& request);
    void ReportMissingMatch(msg::ExitMatchType how);
    bool TakeExitRequest(msg::ExitMatchType type);
    bool IsForAnEarlierMatch(const msg::ExitGameResp& resp, bool isRequested) const;
    void End(MatchPhase how);
    void Tell(std::string words, Action goOn, ButtonLabel button = {});
    Action WayToHall();
    void ExitGameRespHandler(const PackPtr& pack);
    void LeaveAsTold(const msg::ExitGameResp& resp, const PackPtr& pack);
    void ShowEnd(const msg::ExitGameResp& resp, const PackPtr& pack);

    MatchProgress m_progress;
    PersistentPopup m_box;  // explains why the match has stopped, and offers a way out
    bool m_isWaitScreenShown = false;
    bool m_isRecovering = false;  // the platform is back after an outage, but the missed turns haven't arrived yet
    bool m_isInputBlocked = false;
    float m_countdown = 0;  // seconds that the platform gives the players before it announces the match
    uint32_t m_enterCount = 0;
    // Whether the game server has answered the last request to enter with SUCCESS. If it has sent an unknown code, only
    // the arrival of turns shows that the client was let in.
    bool m_isEntryConfirmed = false;

    std::deque<PackPtr> m_processQueue;
    RoutineHandle m_join;

    GameMatch* m_match = nullptr;
    std::unique_ptr<msg::NotifyGameStart> m_notifyGameStart;
    std::unique_ptr<msg::GameBeginResp> m_earlyBegin;  // arrived before this client had loaded the match
    std::set<std::string> m_loadingAccounts;           // other players who are still loading the match
    double m_loadedAt = 0;                             // Clock::Seconds() when this client had loaded it
    std::unique_ptr<msg::ExitGameReq> m_result;        // created once, so that each attempt sends the same result
    int32_t m_reports = 0;                             // calls of SendMatchResult() while the platform was connected
    std::unique_ptr<MatchAnswer> m_answer;

    struct ExitRequest {
        msg::ExitMatchType type;
        Clock::Duration expiresAt;
    };
    std::vector<ExitRequest> m_unanswered;  // exit requests without an answer, for this match and earlier ones

    struct PlayedMatch {
        std::pair<std::string, uint32_t> id{};  // room and random seed, because platforms may reuse rooms or name none
        std::pair<msg::LeagueType, msg::MatchType> kind{};
        std::set<std::string> people{};  // the players' ids in the statistics, also those of computer players
    };
    static PlayedMatch Describe(const GameMatch& match);
    bool FitsEarlierMatchBetter(const msg::ExitGameResp& resp, bool isAwaited) const;
    std::vector<PlayedMatch> m_earlierMatches;  // all since the client's start, without the current one
};

}  // namespace hc
