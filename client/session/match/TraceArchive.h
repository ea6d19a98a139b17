// Puts the trace of a match that split into a file which the player can send in.
#pragma once

#include <filesystem>
#include <string_view>

#include "schema/Namespaces.h"

namespace zarn::proto::msg {
struct MatchTraceData;
}

namespace hc {

// A zip archive with one entry, in the folder "MatchTrace". Returns its path; what goes wrong only shows in the log.
std::filesystem::path SaveTraceDataToFile(const msg::MatchTraceData& trace, std::string_view roomID,
                                          std::string_view accountID, const std::filesystem::path& dataFolder);

}  // namespace hc
