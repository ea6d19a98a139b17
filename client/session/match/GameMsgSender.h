// Every message that a client sends during a match, and which link carries it. Input, digests and requests for turns go
// to the game server. What concerns the match as a whole goes to the platform, unless the match is offline: then the
// in-process server answers for both. Without the link a message is dropped with a warning.
#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "matchcore/terms/TurnInfo.h"
#include "schema/Namespaces.h"

namespace zarn::proto::msg {
struct CheckFrame;
struct PlayFrame;
struct TeamMatchData;
}  // namespace zarn::proto::msg

namespace hc {

class Player;

namespace GameMsgSender {

// ---- entering and beginning
void SendEnterGameSrv(const std::string& session);
void SendPVPLoadProgress(uint32_t percent);
void SendGameBegin();

// ---- playing
// False when no game server would hear it now.
bool SendInput(InputDirection direction, Command command);
// A quick message; none leaves during the opening, the announcement of overtime and after the end.
void SendGameShortMsg(const Player& player, uint32_t id, uint32_t broadcastType);
void SendTurn(const msg::PlayFrame& turn);
void SendTeamMatchData(const msg::TeamMatchData& data);

// ---- keeping in step
void SendTurnCheckSum(uint32_t turnID, uint16_t digest);
void SendTurnCheckData(const msg::CheckFrame& frame);
// Asks for all turns from this one on.
void SendFrameReq(int32_t nextTurnID);
void SendMissTurnReq(std::span<const uint32_t> turnIDs);
void SendMissTurnReq(uint32_t turnID);

}  // namespace GameMsgSender

}  // namespace hc
