// The files that a match leaves behind.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>

#include "schema/Namespaces.h"

namespace zarn::proto::msg {
struct MatchTraceData;
}

namespace hc {

// An id within the name of a file. Ids come from servers, and none of them may lead to another folder.
std::string FileNamePart(std::string_view id);

// The trace of a match that split, for the player to send in: a zip archive in the folder "MatchTrace". Returns its
// path; what goes wrong only shows in the log.
std::filesystem::path SaveTraceDataToFile(const msg::MatchTraceData& trace, std::string_view roomID,
                                          std::string_view accountID, const std::filesystem::path& dataFolder);

}  // namespace hc
