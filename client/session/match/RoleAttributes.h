// What every client tells the server before a match between persons begins: the attributes that it computed for each
// player. Clients with different numbers would compute different matches.
#pragma once

#include <vector>

#include "schema/Namespaces.h"

namespace zarn::proto::msg {
struct RoleAttrs;
}

namespace hc {

class GameMatch;

// In player order, and into the match's trace as well. None when a computer plays.
std::vector<msg::RoleAttrs> CollectRoleAttributes(const GameMatch& match);

}  // namespace hc
