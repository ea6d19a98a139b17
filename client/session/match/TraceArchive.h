// Saves the trace of a match to a file.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>

#include "schema/Namespaces.h"

namespace zarn::proto::msg {
struct MatchTraceData;
}

namespace hc {

// Makes an id safe for use in a file name. Ids come from servers, and must not lead to another folder.
std::string SafeFileName(std::string_view id);

// Saves the trace of a match with a desync or an accusation of cheating, so that the player can send it in. The file is
// a zip archive in the folder "MatchTrace". Returns its path. Errors are only logged.
std::filesystem::path SaveTraceDataToFile(const msg::MatchTraceData& trace, std::string_view roomID,
                                          std::string_view accountID, const std::filesystem::path& dataFolder);

}  // namespace hc
