// Carries a match from its announcement to the return to the hall, phase by phase:
//
//     announcement -> game link -> entry -> the client makes the match -> loading -> begin -> turns
//                  -> exit request with the result -> exit answer -> result screen, hall or a popup
//
// An offline match is announced by the client itself and takes the same road, through the loop-back link. What the
// platform says about matches waits in a queue while a scene or a match loads.
//
// When what a phase waits for doesn't come, the center asks again, then mends the line, and in the end says what has
// happened and leads out. Words and way stand in a box that is kept until the match goes on, or is gone.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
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
    // Once a frame, also while the match is paused: real seconds.
    void Update(float seconds);
    // A lost line to the platform has to be mended now: there is no match, or one that can't go on or end without it.
    bool needsPlatform() const;
    // Likewise for the line to its game server: its turns can still change something.
    bool needsGameServer() const;
    static bool isPlatformHere();  // and has let us in

    // Set by the client. Forgets the last result; none also forgets the announcement.
    GameMatch* match() const { return m_match; }
    void set_match(GameMatch* match);

    // ---- entering
    const msg::NotifyGameStart* notifyGameStart() const { return m_notifyGameStart.get(); }
    void set_notifyGameStart(msg::NotifyGameStart notice);
    // Of the match that is announced: a relay, or for an offline match the server in this process.
    void ConnectGameServer();
    // The presenter is ready.
    void OnMatchLoaded();
    // How often a game server has let us in. Each time it knows nothing of what the player holds.
    uint32_t entries() const { return m_entries; }

    // ---- leaving
    // The match has ended, and its last ball has come down: no turn can change its result any more.
    bool isMatchOver() const;
    // Goes out now, or as soon as the platform is back. Not once it is answered, nor for a replay.
    void SendMatchResult();
    // The player gives up.
    void OptionExitMatch();
    // The game server has ended the player's stay: the platform must soon say why.
    void WaitExitGame();
    // For a match that can't start, or go on: says why, and leads out. Unless told otherwise, it can't be played here.
    void GiveUp(std::string_view key = "MATCH_NOT_PLAYABLE");
    // Nobody takes the result. The player may wait on, or leave for the login.
    void OfferLogin();
    // The hall's scripts take over. The match ends, whatever they do.
    static void BackToHallByMatch(const GameMatch* match);

    // ---- the result
    bool matchResultSent() const { return m_result != nullptr; }
    bool serverResponsed() const { return phase() >= MatchPhase::hopeless; }  // or never will
    // The result is on its way, or waits for a lost line. No more once it had to be sent again.
    bool isAnswerExpected() const;
    // None until an answer was accepted.
    const msg::ExitGameResp* exitGameResp() const;
    int32_t scoreDelta() const;
    void ShowGameResult();

    // ---- what the links bring
    void AddProcessPack(const PackPtr& pack);
    void HandleCreateRoomResp(const PackPtr& pack);
    void OnEnterGameSrv(const PackPtr& pack);
    void HandleGameBeginResp(const PackPtr& pack);
    void HandleBroadcast(const PackPtr& pack);
    void HandleOutSync(const PackPtr& pack);
    void OnTurns();
    // Of the turns that were asked for: some have come, and there are more; or these were the last.
    void OnMoreTurns();
    void OnCaughtUp();
    // A turn has come that doesn't follow the last.
    void OnTurnsMissing();
    void OnGameServerConn(NetworkConnType type);
    void OnEnterPlat();
    // Nothing that waits is meant for the next player.
    void OnLogout();

private:
    // The queue, the waiting, and the road into a match: MatchMsgCenter.cpp
    void set_phase(MatchPhase phase);
    bool isRelayed() const;
    void TellOfWait();
    void HoldPlayer();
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
    void BeginMatch(const msg::GameBeginResp& resp);
    void AskForTurns();

    // The road out of it: MatchMsgCenterExit.cpp
    const msg::ExitGameReq& result();
    void SendExitGameReq(const msg::ExitGameReq& request);
    bool IsForAnEarlierMatch(const msg::ExitGameResp& resp);
    void End(MatchPhase how);
    void Tell(std::string words, Action goOn, ButtonLabel button = {});
    Action WayToHall();
    void ExitGameRespHandler(const PackPtr& pack);
    void LeaveAsTold(const msg::ExitGameResp& resp, const PackPtr& pack);
    void ShowEnd(const msg::ExitGameResp& resp, const PackPtr& pack);

    MatchProgress m_progress;
    PersistentPopup m_box;  // why the match can't go on, or can't yet
    bool m_isWaitTold = false;
    bool m_isPlayerHeld = false;
    uint32_t m_entries = 0;
    bool m_isEntrySure = false;  // the game server has said yes, and not only something that we don't know

    std::deque<PackPtr> m_processQueue;
    RoutineHandle m_join;

    GameMatch* m_match = nullptr;
    std::unique_ptr<msg::NotifyGameStart> m_notifyGameStart;
    std::unique_ptr<msg::ExitGameReq> m_result;  // assembled once, and the same each time it is sent
    int32_t m_reports = 0;                       // on how many lines it was due
    std::unique_ptr<MatchAnswer> m_answer;

    struct Question {
        msg::ExitMatchType type;
        Clock::Duration askedAt;
    };
    std::vector<Question> m_unanswered;  // about this match, and about those that are gone
};

}  // namespace hc
