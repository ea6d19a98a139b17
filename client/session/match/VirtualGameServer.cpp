#include "client/session/match/VirtualGameServer.h"

#include <cmath>

#include "base/Debug.h"
#include "client/common/ClientStatus.h"
#include "schema/codec/Codec.h"
#include "schema/ids/MsgID.h"
#include "schema/msg/MatchEntry.h"
#include "schema/msg/MatchTurns.h"

namespace hc {

namespace {

// If this many messages wait, the client isn't playing any turns. The server then creates no turns until the client
// continues. That delays nobody else, because an offline match has no other players.
constexpr size_t kMostWaiting = 20;

float Seconds(Clock::Duration time) {
    return std::chrono::duration<float>(time).count();
}

}  // namespace

// ---- start, pause and end

VirtualGameServer::VirtualGameServer(ILoopbackLink& conn, float turnLength)
    : m_conn(conn), m_status(ClientStatus::Instance()), m_turnLength(turnLength) {
    Debug::LogFormat("VirtualGameServer.Run Start, running:{0}", true);
    m_thread.Start("virtualGameServer", std::chrono::milliseconds(10), [this] { Step(); });
}

VirtualGameServer::~VirtualGameServer() {
    m_thread.Stop();
    const float seconds = Seconds(Clock::Now() - m_beginTime);
    Debug::LogFormat("VirtualGameServer.Run End, running:{0}\nTotalTime:{1} Turns:{2} SecondsPerTurn:{3}", false,
                     seconds, m_curTurnID, seconds / static_cast<float>(m_curTurnID));
}

void VirtualGameServer::Step() {
    for (const ILoopbackLink::Message& message : m_conn.ServerReceive()) Handle(message);
    const Clock::Duration now = Clock::Now();
    const float deltaTime = Seconds(now - m_lastStep);
    m_lastStep = now;
    const bool isSeen = !m_status.appPaused && !m_status.isMinimised && m_conn.CountWaiting() < kMostWaiting;
    if (!m_isPaused && isSeen) Update(deltaTime);
}

void VirtualGameServer::Pause() {
    if (!m_isPaused.exchange(true)) Debug::Log("VirtualGameServer.Pause");
}

void VirtualGameServer::Resume() {
    if (!m_isPaused) return;
    {
        const std::lock_guard guard(m_inputsLock);
        m_acumulativeTime = m_turnLength;  // the next turn is due immediately
        m_timeScale = 1;
    }
    m_isPaused = false;
    Debug::Log("VirtualGameServer.Resume");
}

void VirtualGameServer::set_timeScale(float scale) {
    const std::lock_guard guard(m_inputsLock);
    m_timeScale = scale;
}

// ---- turns

// Creates one turn at most. If the program stood still, that time is lost, and the match continues where it was.
void VirtualGameServer::Update(float deltaTime) {
    if (!m_isReady) return;
    const std::lock_guard guard(m_inputsLock);
    m_acumulativeTime += m_timeScale * deltaTime;
    if (m_acumulativeTime < m_turnLength) return;
    m_acumulativeTime = std::fmod(m_acumulativeTime, m_turnLength);
    NewTurn();
}

// Call this while holding m_inputsLock. The lock also covers the sending, because two threads create turns, and the
// client drops turns that arrive in the wrong order.
void VirtualGameServer::NewTurn() {
    msg::PlayFrame turn;
    turn.frames.push_back({.frame_num = m_curTurnID++, .inputs = {m_input.TakeTurn().Pack()}});
    Send(msg::MsgID::PlayFrameID, turn);
}

void VirtualGameServer::ForceExecCmd(Command command) {
    if (!m_isReady) return;
    const std::lock_guard guard(m_inputsLock);
    m_input.Change({InputDirection::Null, command});
    NewTurn();
    m_acumulativeTime -= m_turnLength;  // this turn replaces the next regular one
}

void VirtualGameServer::AddInput(TurnInput input) {
    if (!m_isReady) return;
    const std::lock_guard guard(m_inputsLock);
    m_input.Change(input);
}

// ---- messages

template <class T>
void VirtualGameServer::Send(msg::MsgID id, const T& message) {
    m_conn.ServerSendPack({id, Encode(message)});
}

void VirtualGameServer::Handle(const ILoopbackLink::Message& message) {
    switch (message.id) {
        case msg::MsgID::EnterGameSrvID:
            return OnEnterGameSrv();
        case msg::MsgID::GameBeginReqID:
            return OnGameBegin();
        case msg::MsgID::ClientInputID:
            return AddInput(TurnInput::Unpack(Decode<msg::ClientInput>(message.body).input));
        case msg::MsgID::InstructionReqID:
            return OnInstructionReq(Decode<msg::InstructionReq>(message.body));
        case msg::MsgID::MissFrameReqID:
            return Debug::LogError("It's impossible to lose frame when working with virtual game server.");
        default:
            return;
    }
}

void VirtualGameServer::OnEnterGameSrv() {
    Send(msg::MsgID::EnterGameSrvRespID, msg::EnterGameSrvResp{.result = 0});
}

void VirtualGameServer::OnGameBegin() {
    if (m_isReady) return;
    m_beginTime = Clock::Now();
    Send(msg::MsgID::GameBeginRespID, msg::GameBeginResp{.enable_sync_check = 1});
    m_isReady = true;
}

void VirtualGameServer::OnInstructionReq(const msg::InstructionReq& request) {
    Send(msg::MsgID::InstructionBroadcastID, msg::InstructionBroadcast{.id = request.id, .char_id = request.char_id});
}

}  // namespace hc
