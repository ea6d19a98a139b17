/*
 * Runs a match for one player on a thread of its own. Each pass of Run() lets the link hand over
 * what the client sent, measures the time that has passed and gives it to Update(), which calls
 * NewTurn() when a turn is due. Input from AddInput() and commands from ForceExecCmd() meet in
 * MergeInput(), and the next turn carries the result back over the same link. Turns start only
 * after OnGameBegin() has set `ready`. The main thread and the server's thread share the input,
 * the turn number and the gathered time under inputsLockObj.
 */
#include "client/session/VirtualGameServer.h"

#include <pthread.h>

#include <cmath>

#include "base/Debug.h"
#include "client/session/ILoopbackLink.h"
#include "client/session/ServerClock.h"
#include "schema/codec/Codec.h"
#include "schema/ids/MsgID.h"
#include "schema/msg/MatchEntry.h"
#include "schema/msg/MatchTurns.h"

namespace hc {

namespace {

// A tick is 100 nanoseconds: 500000 ticks are 0.05 seconds.
constexpr float TICKS2SECONDS = 1.0e-7f;

}  // namespace

// --------------------------------------------------------------------------------------------------- starting and ending

VirtualGameServer::VirtualGameServer(ILoopbackLink& conn) : VirtualGameServer(conn, ServerClock::Real()) {}

// Quit() joins the thread of the server before, so two never run at once. `paused` is static and
// would otherwise carry a pause over into this match. The thread starts last, when all that it
// reads is set.
VirtualGameServer::VirtualGameServer(ILoopbackLink& conn, ServerClock& clock) : m_conn(conn), m_clock(clock) {
    Quit();
    paused = false;
    s_instance = this;
    m_thread = std::jthread([this](const std::stop_token& stop) { Run(stop); });
}

// If a newer server has replaced this one, its constructor has already joined this thread, and
// s_instance must stay as it is.
VirtualGameServer::~VirtualGameServer() {
    if (s_instance == this) Quit();
}

// Waits for the current pass to end, so it must not be called on the server's thread: a thread
// can't join itself. It also works after Stop(), because a thread that has ended must still be
// joined.
void VirtualGameServer::Quit() {
    VirtualGameServer* server = s_instance;
    if (!server) return;
    server->m_thread.request_stop();
    server->m_thread.join();
    s_instance = nullptr;
}

void VirtualGameServer::Run(const std::stop_token& stop) {
    pthread_setname_np(pthread_self(), "virtualGameSrv");  // at most 15 letters
    Debug::LogFormat("VirtualGameServer.Run Start, running:{0}", running.load());
    int64_t prevTicks = m_clock.now();
    while (running) {
        m_clock.Sleep(std::chrono::milliseconds(10), stop);
        if (stop.stop_requested()) break;
        // Messages are taken in even while the match is paused. The lock isn't held here, because
        // AddInput() takes it and a std::mutex can't be locked twice by one thread.
        m_conn.ServerUpdate();
        const int64_t curTicks = m_clock.now();
        const float deltaTime = static_cast<float>(curTicks - prevTicks) * TICKS2SECONDS;
        // Moves on during a pause too, so the paused time never reaches Update() as one big step.
        prevTicks = curTicks;
        if (!paused) Update(deltaTime);
    }
    const std::lock_guard guard(inputsLockObj);
    // m_curTurnID starts at 1, so the division below is defined even if no turn was sent.
    const float seconds = static_cast<float>(m_clock.now() - m_beginTicks) * TICKS2SECONDS;
    Debug::LogFormat("VirtualGameServer.Run End, running:{0}\nTotalTime:{1} Turns:{2} SecondsPerTurn:{3}",
                     running.load(), seconds, m_curTurnID, seconds / static_cast<float>(m_curTurnID));
}

void VirtualGameServer::Pause() {
    if (paused) return;
    paused = true;
    Debug::Log("VirtualGameServer.Pause");
}

void VirtualGameServer::Resume() {
    if (!paused) return;
    {
        const std::lock_guard guard(inputsLockObj);
        // Set before `paused` is cleared, so that the first Update() after the pause already finds
        // it.
        m_acumulativeTime = TURN_LENGTH;  // the next turn is due at once
        m_timeScale = 1;
    }
    paused = false;
    Debug::Log("VirtualGameServer.Resume");
}

void VirtualGameServer::set_timeScale(float scale) {
    const std::lock_guard guard(inputsLockObj);
    m_timeScale = scale;
}

// ----------------------------------------------------------------------------------------------------------------- turns

// A turn at most: when the program stood still, the time is lost and the match goes on where it was.
void VirtualGameServer::Update(float deltaTime) {
    if (!ready) return;
    const std::lock_guard guard(inputsLockObj);
    // Read once, so that the comparison and the remainder use the same length even if another
    // thread changes it.
    const float turnLength = TURN_LENGTH;
    m_acumulativeTime += m_timeScale * deltaTime;
    if (m_acumulativeTime < turnLength) return;
    // Keeps only the part of a turn that is left over. With a length of 0.05 and 0.18 gathered,
    // one turn is sent, 0.03 stays and two whole turns are dropped.
    m_acumulativeTime = std::fmod(m_acumulativeTime, turnLength);
    NewTurn();
}

// Under the lock until the turn is queued: two threads make turns, and the client drops one that comes out of order.
void VirtualGameServer::NewTurn() {
    msg::PlayFrame turn;
    turn.frames.push_back({.frame_num = m_curTurnID++, .inputs = {m_curInput.Pack()}});
    // The input stays in m_curInput, so a stick that is held goes into each turn without a new
    // message. Only a release that had to wait in m_nextInput is applied now, after the turn with
    // the press was packed.
    m_prevInput = m_curInput;
    if (m_nextInput.dir != InputDirection{}) m_curInput.dir = m_nextInput.dir;
    if (m_nextInput.cmd != Command::Null) m_curInput.cmd = m_nextInput.cmd;
    m_nextInput = {};
    Send(msg::MsgID::PlayFrameID, turn);
}

// Depends on `ready` but not on `paused`, so it makes a turn during a pause too. The Null
// direction leaves the stick as it is.
void VirtualGameServer::ForceExecCmd(Command command) {
    if (!ready) return;
    const std::lock_guard guard(inputsLockObj);
    MergeInput({InputDirection::Null, command});
    NewTurn();
    // May go below zero: 0.03 gathered becomes -0.02, so the next timed turn comes after 0.07
    // seconds instead of 0.02, and the rate of turns stays the same.
    m_acumulativeTime -= TURN_LENGTH;  // this was the clock's next turn
}

void VirtualGameServer::AddInput(const msg::ClientInput& input) {
    if (!ready) return;
    const std::lock_guard guard(inputsLockObj);
    MergeInput(TurnInput::Unpack(input.input));
}

// The caller holds inputsLockObj. Direction and command follow the same rule separately: Null
// changes nothing, and None lets go. If a button is pressed and let go before a turn has carried
// it, the press stays in m_curInput and None waits in m_nextInput, so one turn has the press and
// the following one the release.
void VirtualGameServer::MergeInput(TurnInput input) {
    const auto merge = [](auto value, auto null, auto none, auto prev, auto& cur, auto& next) {
        if (value == null) return;
        const bool isNew = cur != none && cur != prev;  // no turn has carried it yet
        if (value == none && isNew) {
            next = none;
        } else {
            // What is pressed now is no longer let go.
            cur = value;
            next = {};
        }
    };
    merge(input.dir, InputDirection::Null, InputDirection::None, m_prevInput.dir, m_curInput.dir, m_nextInput.dir);
    merge(input.cmd, Command::Null, Command::None, m_prevInput.cmd, m_curInput.cmd, m_nextInput.cmd);
}

// -------------------------------------------------------------------------------------------------------------- messages

template <class T>
void VirtualGameServer::Send(msg::MsgID id, const T& message) {
    m_conn.ServerSendPack(id, Encode(message));
}

void VirtualGameServer::OnEnterGameSrv() {
    Send(msg::MsgID::EnterGameSrvRespID, msg::EnterGameSrvResp{.result = 0});
}

void VirtualGameServer::OnGameBegin(const msg::GameBeginReq& request) {
    if (ready) return;
    m_beginTicks = m_clock.now();
    // Sent before `ready` is set, or ForceExecCmd() on the main thread could put a turn ahead of
    // this answer.
    Send(msg::MsgID::GameBeginRespID, msg::GameBeginResp{.enable_sync_check = 1});
    ready = true;
}

// With one player, the broadcast is just the request's two ids sent back to him.
void VirtualGameServer::OnInstructionReq(const msg::InstructionReq& request) {
    Send(msg::MsgID::InstructionBroadcastID, msg::InstructionBroadcast{.id = request.id, .char_id = request.char_id});
}

void VirtualGameServer::OnReqMissedFrame(const msg::MissFrameReq& request) {
    Debug::LogError("It's impossible to lose frame when working with virtual game server.");
}

}  // namespace hc
