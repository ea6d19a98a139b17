// Carries a match from its announcement to the return to the hall:
//
//     announcement -> game link -> entry -> the client makes the match -> loading -> begin -> turns
//                  -> exit request with the result -> exit answer -> result screen, hall or a popup
//
// An offline match is announced by the client itself and takes the same road, through the loop-back link. What the
// platform says about matches waits in a queue while a scene or a match loads.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <string>

#include "base/Routine.h"
#include "base/Singleton.h"
#include "client/net/IClientSocket.h"
#include "schema/Namespaces.h"

namespace zarn::proto::msg {
struct ExitGameReq;
struct ExitGameResp;
struct GameBeginResp;
struct NotifyGameStart;
}  // namespace zarn::proto::msg

namespace hc {

class GameMatch;

class MatchMsgCenter : public Singleton<MatchMsgCenter> {
public:
    using Action = std::function<void()>;

    MatchMsgCenter();
    ~MatchMsgCenter();

    // Set by the client. Forgets the last result; none also forgets the announcement.
    GameMatch* match() const { return m_match; }
    void set_match(GameMatch* match);

    // ---- entering
    const msg::NotifyGameStart* notifyGameStart() const { return m_notifyGameStart.get(); }
    void set_notifyGameStart(msg::NotifyGameStart notice);
    void ConnectGameServer(bool isPvP, const std::string& ip, uint32_t port, uint64_t convId);
    void BeginMatch(const msg::GameBeginResp& resp);
    // For a match that can't start, or go on: says so, and leads back to the hall.
    void GiveUp();

    // ---- leaving
    // The match has ended, and its last ball has come down: no turn can change its result any more.
    bool isMatchOver() const;
    // No match, one between persons, or one that is over: a lost line must be mended now.
    bool needsPlatform() const;
    // Not once it is answered, nor for a replay.
    void SendMatchResult();
    void SendExitGameReq(const msg::ExitGameReq& request);
    // The player gives up.
    void OptionExitMatch();
    // The game server says that all is over: the platform's answer must follow soon.
    void WaitExitGame();
    // Tells that the match has lost a connection, as soon as nothing loads. Its OK runs the action.
    void ShowOffLine(const std::string& name, Action action);
    // The hall's scripts take over.
    static void BackToHallByMatch(const GameMatch* match);

    // ---- the result
    bool matchResultSent() const { return m_matchResultSent; }
    bool serverResponsed() const { return m_serverResponsed; }  // whatever it said
    // None until an answer was accepted.
    const msg::ExitGameResp* exitGameResp() const { return m_exitGameResp.get(); }
    int32_t scoreDelta() const { return m_scoreDelta; }
    void ShowGameResult();

    // ---- what the links bring
    void AddProcessPack(const PackPtr& pack);
    void OnEnterGameSrv(const PackPtr& pack);
    void HandleGameBeginResp(const PackPtr& pack);
    void HandleBroadcast(const PackPtr& pack);
    void HandleOutSync(const PackPtr& pack);
    void OnGameServerConn(NetworkConnType type);
    void OnGameServerConnFailed(NetworkConnType type);
    void OnEnterPlat();
    // Nothing that waits is meant for the next player.
    void OnLogout();

private:
    // The queue, and the road into a match: MatchMsgCenter.cpp
    Routine DrainQueue();
    void ProcessPack(const PackPtr& pack);
    void GameStartHandler(msg::NotifyGameStart notice);
    void EnterMatch();
    Routine JoinGame(msg::NotifyGameStart notice);
    bool CreateMatch(const msg::NotifyGameStart& notice);
    Routine WaitGameStart();

    // The road out of it: MatchMsgCenterExit.cpp
    const msg::ExitGameReq& result();
    Routine WaitExitAnswer();
    void ExitGameRespHandler(const PackPtr& pack);
    void LeaveAsTold(const msg::ExitGameResp& resp, const PackPtr& pack);
    void ProcessGameResult(const msg::ExitGameResp& resp, const PackPtr& pack);

    std::deque<PackPtr> m_processQueue;
    RoutineHandle m_drain;
    RoutineHandle m_join;
    RoutineHandle m_waitGameStart;
    RoutineHandle m_waitExitGame;
    RoutineHandle m_offLineNotice;

    GameMatch* m_match = nullptr;
    std::unique_ptr<msg::NotifyGameStart> m_notifyGameStart;
    std::string m_sessionID;                     // of the match: outlasts an announcement that is awaited anew
    std::unique_ptr<msg::ExitGameReq> m_result;  // assembled once, and the same each time it is sent
    std::unique_ptr<msg::ExitGameResp> m_exitGameResp;
    PackPtr m_exitGameRespPack;
    bool m_matchResultSent = false;
    bool m_serverResponsed = false;
    int32_t m_scoreDelta = 0;
};

}  // namespace hc
