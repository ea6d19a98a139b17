// Explains a desync to the player, and logs the details, when the server finds that this client has computed a
// different match than the other clients.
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

// Returns the text for the player if the begin of the match was refused because his client has another version or other
// player attributes than the others. Returns an empty text for any other result.
std::string OfRefusedBegin(msg::ErrorID result, const GameMatch& match);
// Logs the positions and states that this client had computed for the turn.
void LogOutSync(uint32_t turnID, const GameMatch& match);

}  // namespace DesyncLog

}  // namespace hc
