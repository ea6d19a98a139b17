// Lists the attributes with which a player enters a match, for balancing the roles.
#pragma once

#include <cstdint>
#include <string>

namespace hc::datacheck {

// Returns the list of attributes for a role or a computer player; empty if nobody has this id.
std::string RoleSheet(uint32_t id);

}  // namespace hc::datacheck
