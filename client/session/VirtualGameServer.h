// Stands in for the game server when nobody else plays. A match alone runs like any other: the client sends its input
// and plays the turns that come back. This server runs on a thread of its own, behind the loop-back link; it answers
// the entry and the begin of a match, and sends a turn in every turn length with the input of the one person who plays.
//
// A stick or a button counts until it is let go. What is pressed and let go between two turns still counts for one.
#pragma once

#include <atomic>
#include <cstdint>
#include <mutex>
#include <stop_token>
#include <thread>

#include "matchcore/terms/TurnInfo.h"
#include "schema/Namespaces.h"

namespace zarn::proto::msg {
enum class MsgID : int32_t;
struct ClientInput;
struct GameBeginReq;
struct InstructionReq;
struct MissFrameReq;
}  // namespace zarn::proto::msg

namespace hc {

class ILoopbackLink;
class ServerClock;

class VirtualGameServer {
public:
    // The one that runs; none in a match with others. Set and cleared on the main thread, while no server runs.
    static VirtualGameServer* Instance() { return s_instance; }
    // Ends the running server's thread.
    static void Quit();

    // Starts at once, and ends a server that still runs. Nothing given is owned.
    explicit VirtualGameServer(ILoopbackLink& conn);
    VirtualGameServer(ILoopbackLink& conn, ServerClock& clock);
    ~VirtualGameServer();
    VirtualGameServer(const VirtualGameServer&) = delete;
    VirtualGameServer& operator=(const VirtualGameServer&) = delete;

    // ---- from the main thread
    void Stop() { running = false; }  // after the current pass
    void Pause();
    void Resume();
    // Lets drills run slower than the clock, or stand still.
    void set_timeScale(float scale);
    // Puts a command into a turn of its own, at once.
    void ForceExecCmd(Command command);

    // ---- what the client sends, on the server's thread
    void OnEnterGameSrv();
    void OnGameBegin(const msg::GameBeginReq& request);
    void AddInput(const msg::ClientInput& input);
    void OnInstructionReq(const msg::InstructionReq& request);
    void OnReqMissedFrame(const msg::MissFrameReq& request);

    // Seconds. Each match says its own.
    static inline std::atomic<float> TURN_LENGTH = 0.05f;
    // No turns meanwhile. The system may suspend the program without a word to the match; else Pause and Resume.
    static inline std::atomic<bool> paused = false;

private:
    void Run(const std::stop_token& stop);
    void Update(float deltaTime);
    void NewTurn();
    void MergeInput(TurnInput input);
    template <class T>
    void Send(msg::MsgID id, const T& message);

    static inline std::atomic<VirtualGameServer*> s_instance = nullptr;

    ILoopbackLink& m_conn;
    ServerClock& m_clock;
    std::atomic<bool> running = true;
    std::atomic<bool> ready = false;  // the client asked for the match to begin
    std::atomic<int64_t> m_beginTicks = 0;

    std::mutex inputsLockObj;  // for all below, and until a turn is on its way
    float m_timeScale = 1;
    float m_acumulativeTime = 0;  // not yet turned into turns
    uint32_t m_curTurnID = 1;     // of the next
    TurnInput m_prevInput;        // of the last turn
    TurnInput m_curInput;         // for the next turn
    TurnInput m_nextInput;        // let go too soon: for the one after it

    std::jthread m_thread;  // last, so that it ends first
};

}  // namespace hc
