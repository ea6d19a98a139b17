// What the client tells, and writes down, when the platform finds that it computes another match than the others.
#pragma once

#include <cstdint>

#include "client/ui/Popups.h"
#include "schema/Namespaces.h"

namespace zarn::proto::msg {
enum class ErrorID : int32_t;
}

namespace hc {

class GameMatch;

namespace SyncComplaints {

// For another version of the client, and for other attributes. False for any other result, of which it says nothing.
bool TellOfRefusedBegin(msg::ErrorID result, const GameMatch& match, const ClickHandler& onOK);
// What we had in that turn.
void LogOutSync(uint32_t turnID, const GameMatch& match);

}  // namespace SyncComplaints

}  // namespace hc
