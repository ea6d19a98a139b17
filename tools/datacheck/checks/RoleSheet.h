// A player's attributes as he brings them into a match, for whoever tunes the roster.
#pragma once

#include <cstdint>
#include <string>

namespace hc::datacheck {

// Of a role, or of a computer player; empty when there is none with that id.
std::string RoleSheet(uint32_t id);

}  // namespace hc::datacheck
