// Two programs compute the same matches only if their engines and tables are the same. This tells them apart.
#pragma once

#include <cstdint>

namespace hc {

// A number of the engine's sources and of the tables, flights and clips in the data folder. It reads them, so ask once,
// and before anybody else needs the registry of tables.
int32_t MatchVersion();

}  // namespace hc
