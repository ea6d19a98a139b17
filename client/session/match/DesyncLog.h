// What the client tells, and writes down, when the platform finds that it computes another match than the others.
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

// What the player should read about another version of the client, or other attributes; nothing for any other result.
std::string OfRefusedBegin(msg::ErrorID result, const GameMatch& match);
// What we had in that turn.
void LogOutSync(uint32_t turnID, const GameMatch& match);

}  // namespace DesyncLog

}  // namespace hc
