// Collects the attributes that this client has computed for each player. Every client sends them to the server before a
// match between persons begins, because clients with different attributes would compute different matches.
#pragma once

#include <vector>

#include "schema/Namespaces.h"

namespace zarn::proto::msg {
struct RoleAttrs;
}

namespace hc {

class GameMatch;

// Returns the attributes in player order, and adds them to the match's trace. Returns an empty list if the match has
// any computer-controlled player.
std::vector<msg::RoleAttrs> CollectRoleAttributes(const GameMatch& match);

}  // namespace hc
