// Identifies the match engine and its tables. Two programs compute the same matches only if both are the same.
#pragma once

#include <cstdint>

namespace hc {

// Returns a hash of the engine's sources, and of the tables, flights and clips in the data folder. Reads them all, and
// replaces the ConfigManager: call this only once, before anything else uses the tables.
int32_t MatchVersion();

}  // namespace hc
