/*
 * Fills each message from the current match, account and device, and sends it over a connection
 * that is looked up anew for each call. Three helpers choose the connection: GetGameConn() and
 * GetPlatConn() return one particular server's and log a warning if there is none, while GetConn()
 * decides between them by the type of the game connection. Send() accepts their null result, so
 * most functions here need no check of their own.
 */
#include "client/session/match/GameMsgSender.h"

#include <memory>

#include "base/Debug.h"
#include "client/account/MainPlayer.h"
#include "client/common/ClientStatus.h"
#include "client/net/Links.h"
#include "client/session/GameManager.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/session/match/RoleAttributes.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/Team.h"
#include "matchcore/players/Player.h"
#include "schema/msg/MatchEntry.h"
#include "schema/msg/MatchResults.h"
#include "schema/msg/MatchTurns.h"
#include "stage/device/Device.h"

namespace hc::GameMsgSender {

namespace {

using msg::MsgID;
using Conn = std::shared_ptr<NetworkConn>;

// Returns a shared pointer, so the connection outlives the call even if Links drops its own in the
// meantime.
Conn GetGameConn() {
    if (!Links::Instance().m_gameConn) Debug::LogWarning("Game server connection not ready.");
    return Links::Instance().m_gameConn;
}

// Returns nullptr until the platform has let the player in, because it accepts nothing before that.
Conn GetPlatConn() {
    if (MatchMsgCenter::isPlatformHere()) return Links::Instance().m_platConn;
    Debug::LogWarning("Plat server connection not ready.");
    return nullptr;
}

// Returns the connection for messages about the match as a whole: the platform's, or in an offline match the in-process
// server's. Returns nullptr without a connection to the match's server.
Conn GetConn() {
    const Conn game = GetGameConn();
    // A missing game connection is returned as null even while the platform is connected, because
    // its type is what tells an offline match from an online one.
    return !game || game->m_type() == NetworkConnType::eVirtualServer ? game : GetPlatConn();
}

template <class T>
bool Send(const Conn& conn, MsgID id, const T& message) {
    // A null connection gives false without a message, since the helpers above have already logged
    // it.
    return conn && conn->SendPack(0, message, id, true);
}

bool IsTimeForTalk() {
    using enum MatchStateType;
    const GameMatch* const match = MatchMsgCenter::Instance().match();
    // Having no match counts as eNone, so the test below covers it too.
    const MatchStateType state = match ? match->curState() : eNone;
    return state != eNone && state != eOpening && state != eOver && state != eOverTime;
}

void AskForTurns(std::span<const uint32_t> turnIDs) {
    Send(
        GetGameConn(), MsgID::MissFrameReqID,
        msg::MissFrameReq{.acc_id = MainPlayer::Instance().AccountID(), .frame_num = {turnIDs.begin(), turnIDs.end()}});
}

}  // namespace

// ---- entering and beginning

void SendEnterGameSrv(const std::string& session) {
    Send(GetGameConn(), MsgID::EnterGameSrvID,
         msg::EnterGameSrv{.acc_id = MainPlayer::Instance().AccountID(),
                           .session = session,
                           .game_srv_id = GameManager::Instance().gameServerId(),
                           .identification = Device::Instance().id()});
}

// Asks for the platform directly and not through GetConn(), so the in-process server doesn't get
// the progress.
void SendPVPLoadProgress(uint32_t percent) {
    Send(GetPlatConn(), MsgID::PVPLoadProgressID, msg::PVPLoadProgress{.progress = percent});
}

void SendGameBegin() {
    Debug::Log("SendGameBegin!!!!");
    const Conn conn = GetConn();
    const GameMatch* const match = MatchMsgCenter::Instance().match();
    // Must come before the message is built, because CollectRoleAttributes() gets the match by
    // reference.
    if (!conn || !match) return;
    Send(conn, MsgID::GameBeginReqID,
         msg::GameBeginReq{.acc_id = MainPlayer::Instance().AccountID(),
                           .role_attrs = CollectRoleAttributes(*match),
                           .client_vsersion = std::to_string(ClientStatus::Instance().svnVersion)});
}

// ---- playing

bool SendInput(InputDirection direction, Command command) {
    // Read from Links directly, because GetGameConn() would log a warning for each input without a
    // connection.
    const Conn conn = Links::Instance().m_gameConn;
    // The in-process connection counts as open without asking CanSend(). The phase test below
    // depends on the order of MatchPhase: entering and whatever is declared before it block input.
    const bool isOpen = conn && (conn->m_type() == NetworkConnType::eVirtualServer || conn->CanSend());
    // The game server ignores input until it has let us in.
    if (!isOpen || MatchMsgCenter::Instance().phase() <= MatchPhase::entering) return false;
    return Send(conn, MsgID::ClientInputID, msg::ClientInput{.input = TurnInput{direction, command}.Pack()});
}

void SendGameShortMsg(const Player& player, uint32_t id, uint32_t broadcastType) {
    if (!IsTimeForTalk()) return;
    Send(GetConn(), MsgID::InstructionReqID,
         msg::InstructionReq{.id = id,
                             .obj = broadcastType,
                             .char_id = static_cast<uint32_t>(player.index),
                             .team_type = static_cast<uint32_t>(player.m_team->m_side)});
}

void SendTurn(const msg::PlayFrame& turn) {
    const Conn conn = GetGameConn();
    // Send() returns false for a null connection, so m_type() is reached with a valid one. The
    // in-process connection is updated right after a successful send, without waiting for its next
    // regular update.
    if (Send(conn, MsgID::PlayFrameID, turn) && conn->m_type() == NetworkConnType::eVirtualServer) conn->Update(0);
}

void SendTeamMatchData(const msg::TeamMatchData& data) {
    Send(GetPlatConn(), MsgID::TeamMatchDataID, data);
}

// ---- synchronisation

void SendTurnCheckSum(uint32_t turnID, uint16_t digest) {
    Send(GetGameConn(), MsgID::CheckFrameSyncID, msg::CheckFrameSync{.frame_no = turnID, .frame_digest = digest});
}

void SendTurnCheckData(const msg::CheckFrame& frame) {
    Send(GetPlatConn(), MsgID::CheckFrameID, frame);
}

void SendFrameReq(int32_t nextTurnID) {
    // Must precede the cast: -1 would become 4294967295 as an unsigned turn number. The lowest
    // turn that can be requested is 1.
    if (nextTurnID <= 0) return;
    Debug::LogFormat("SendFrameReq {0}", nextTurnID);
    Send(GetGameConn(), MsgID::NextPlayFrameID,
         msg::NextPlayFrame{.next_frame_num = static_cast<uint32_t>(nextTurnID)});
}

void SendMissTurnReq(std::span<const uint32_t> turnIDs) {
    // front() and back() below need at least one element.
    if (turnIDs.empty()) return;
    Debug::LogFormat("Request missed frame, {0} - {1}", turnIDs.front(), turnIDs.back());
    AskForTurns(turnIDs);
}

void SendMissTurnReq(uint32_t turnID) {
    Debug::LogFormat("Request missed frame, {0}", turnID);
    // The span points at the parameter itself. That is enough, because AskForTurns() copies the
    // numbers into the message before this function returns.
    AskForTurns({&turnID, 1});
}

}  // namespace hc::GameMsgSender
