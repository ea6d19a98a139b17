// Identifies the match engine and its tables. Two programs compute the same matches only if they have the same engine
// and the same tables.
#pragma once

#include <cstdint>

namespace hc {

// Returns a hash of the engine's sources, and of its tables in the data folder. The tables include the ball's flight
// paths and the data of animation clips. Reads all tables, and replaces the ConfigManager: call this only once, before
// anything else uses them.
int32_t MatchVersion();

}  // namespace hc
