// Puts the trace of a match that split into a file which the player can send in.
#pragma once

#include <filesystem>
#include <string_view>

#include "schema/Namespaces.h"

namespace zarn::proto::msg {
struct MatchTraceData;
}

namespace hc {

class ISessionHost;

// A zip archive with one entry, in the folder "MatchTrace". Returns its path; what goes wrong only shows in the log.
std::filesystem::path SaveTraceDataToFile(const msg::MatchTraceData& trace, std::string_view room_id,
                                          const ISessionHost& host);

}  // namespace hc
