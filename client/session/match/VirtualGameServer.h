// Stands in for the game server when nobody else plays. A match alone runs like any other: the client sends its input
// and plays the turns that come back. This server runs on a thread of its own, behind the loop-back link; it answers
// the entry and the begin of a match, and sends a turn in every turn length with the input of the one person who plays,
// as long as the client takes them. It listens to that link alone, so no relay can speak to it. The network manager
// owns it.
//
// A stick or a button counts until it is let go. What is pressed and let go between two turns still counts for one.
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
    // None in a match with others.
    static VirtualGameServer* Instance() { return Current(); }

    // Runs from now until it is destroyed. The link is not owned; the length of a turn is in seconds.
    VirtualGameServer(ILoopbackLink& conn, float turnLength);
    ~VirtualGameServer();

    // The player's pause. Nor are there turns while nobody can see the game, and neither ends the other.
    void Pause();
    void Resume();
    // Lets drills run slower than the clock, or stand still.
    void set_timeScale(float scale);
    // Puts a command into a turn of its own, at once.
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
    std::atomic<bool> m_isReady = false;  // the client asked for the match to begin
    std::atomic<bool> m_isPaused = false;
    Clock::Duration m_lastStep = Clock::Now();
    Clock::Duration m_beginTime = m_lastStep;

    std::mutex m_inputsLock;  // for all below, and until a turn is on its way
    float m_timeScale = 1;
    float m_acumulativeTime = 0;  // not yet turned into turns
    uint32_t m_curTurnID = 1;     // of the next
    HeldInput m_input;

    StepThread m_thread;
};

}  // namespace hc
