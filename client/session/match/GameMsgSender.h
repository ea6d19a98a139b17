// Sends the client's messages during a match, each over the right connection. Input, digests and requests for turns go
// to the game server. Messages about the match as a whole go to the platform. In an offline match, the in-process
// server receives both. Without the connection, messages are dropped: input silently, all
// others with a warning.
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
// Returns false if no game server can take the input now.
bool SendInput(InputDirection direction, Command command);
// Sends a quick message to the other players. Does nothing during the opening, during the announcement of overtime, and
// after the end.
void SendGameShortMsg(const Player& player, uint32_t id, uint32_t broadcastType);
void SendTurn(const msg::PlayFrame& turn);
void SendTeamMatchData(const msg::TeamMatchData& data);

// ---- synchronisation
void SendTurnCheckSum(uint32_t turnID, uint16_t digest);
void SendTurnCheckData(const msg::CheckFrame& frame);
// Requests all turns from `nextTurnID` on.
void SendFrameReq(int32_t nextTurnID);
// Requests single turns. Unused: the client calls SendFrameReq().
void SendMissTurnReq(std::span<const uint32_t> turnIDs);
void SendMissTurnReq(uint32_t turnID);

}  // namespace GameMsgSender

}  // namespace hc
