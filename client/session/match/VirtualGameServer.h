// The game server of an offline match, inside the client's process. An offline match runs like any other: the client
// sends its input, and plays the turns that come back. This server has its own thread behind the loop-back link. It
// answers the requests to enter and to begin the match. Then it sends one turn per turn length with the player's input.
// If the client stops reading its messages, the server creates no new turns until the client continues. The server
// reads only the loop-back link, so no other program can send it messages. NetworkManager owns it.
//
// The direction and the button that the player holds are part of every turn until he releases them. If he presses and
// releases a button between two turns, the press is still part of the next turn.
#pragma once

#include <atomic>
#include <cstdint>
#include <mutex>

#include "base/Singleton.h"
#include "base/StepThread.h"
#include "client/session/match/ILoopbackLink.h"
#include "matchcore/terms/HeldInput.h"

namespace zarn::proto::msg {
struct InstructionReq;
}

namespace hc {

class ClientStatus;

class VirtualGameServer : public CurrentOne<VirtualGameServer> {
public:
    // Returns the running server; nullptr if there is none, as in a match with other players.
    static VirtualGameServer* Instance() { return Current(); }

    // Starts the server, which runs until it is destroyed. `conn` isn't owned; `turnLength` is in seconds.
    VirtualGameServer(ILoopbackLink& conn, float turnLength);
    ~VirtualGameServer();

    // Pause() stops the creation of turns, and Resume() continues it at normal speed. While the game is in the
    // background or minimised, the server creates no turns in any case.
    void Pause();
    void Resume();
    // Sets the speed of the match: 1 is real time, and 0 stops it. Drills use this.
    void set_timeScale(float scale);
    // Sends a turn with this command immediately.
    void ForceExecCmd(Command command);

private:
    void Step();
    void Handle(const ILoopbackLink::Message& message);
    void OnEnterGameSrv();
    void OnGameBegin();
    void AddInput(TurnInput input);
    void OnInstructionReq(const msg::InstructionReq& request);

    void Update(float deltaTime);
    void NewTurn();
    template <class T>
    void Send(msg::MsgID id, const T& message);

    ILoopbackLink& m_conn;
    const ClientStatus& m_status;
    const float m_turnLength;
    std::atomic<bool> m_isReady = false;  // whether the client has asked to begin the match
    std::atomic<bool> m_isPaused = false;
    Clock::Duration m_lastStep = Clock::Now();
    Clock::Duration m_beginTime = m_lastStep;

    std::mutex m_inputsLock;  // guards the four members below, and the order of turns
    float m_timeScale = 1;
    float m_acumulativeTime = 0;  // seconds that aren't part of a turn yet
    uint32_t m_curTurnID = 1;     // number of the next turn
    HeldInput m_input;

    StepThread m_thread;
};

}  // namespace hc
