// Tells the player why the server has refused to begin a match. If the platform reports a desync during a match, logs
// this client's state, but doesn't tell the player.
#pragma once

#include <cstdint>
#include <string>

#include "schema/Namespaces.h"

namespace zarn::proto::msg {
enum class ErrorID : int32_t;
}

namespace hc {

class GameMatch;

namespace DesyncLog {

// Returns a text that tells the player why the server has refused to begin the match: his client's version or player
// attributes differ from those of the other clients. Returns an empty text for any other result.
std::string RefusalText(msg::ErrorID result, const GameMatch& match);
// Logs the positions and states that this client had computed for the turn.
void LogDesync(uint32_t turnID, const GameMatch& match);

}  // namespace DesyncLog

}  // namespace hc
