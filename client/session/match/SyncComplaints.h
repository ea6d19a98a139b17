// What the client tells, and writes down, when the platform finds that it computes another match than the others.
#pragma once

#include <cstdint>

#include "schema/Namespaces.h"

namespace zarn::proto::msg {
enum class ErrorID : int32_t;
}

namespace hc {

class GameMatch;

namespace SyncComplaints {

// For another version of the client, and for other attributes; any other result says nothing.
void TellOfRefusedBegin(msg::ErrorID result, const GameMatch& match);
// What we had in that turn.
void LogOutSync(uint32_t turnID, const GameMatch& match);

}  // namespace SyncComplaints

}  // namespace hc
