// Identifies the match engine and its tables. Two programs compute the same matches only if they have the same engine
// and the same tables.
#pragma once

#include <cstdint>

#include "matchcore/config/ConfigBase.h"

namespace hc {

// Returns a hash of the sources in matchcore/, schema/core/ and base/, and of the tables, flight paths and animation
// clips that `files` loads. Pass the loader that also loads the match's tables, because an update may have replaced
// them.
int32_t MatchVersion(ConfigBase::IConfigLoader& files);

}  // namespace hc
