/*
 * Encodes a trace, packs it as the single entry of a zip archive and writes that under a name made
 * from account, time and, inside the archive, room.
 */
#include "client/session/match/TraceArchive.h"

#include <algorithm>

#include "base/Debug.h"
#include "base/Files.h"
#include "base/LocalTime.h"
#include "base/zip/Zip.h"
#include "schema/codec/Codec.h"
#include "schema/msg/MatchTrace.h"

namespace hc {

std::string SafeFileName(std::string_view id) {
    // The cast matters where char is signed: bytes of non-ASCII text would be negative there, and
    // so be replaced as control characters.
    const auto isUnsafe = [](char c) { return c == '/' || c == '\\' || static_cast<unsigned char>(c) < ' '; };
    std::string part(id);
    std::replace_if(part.begin(), part.end(), isUnsafe, '_');
    return part;
}

std::filesystem::path SaveTraceDataToFile(const msg::MatchTraceData& trace, std::string_view roomID,
                                          std::string_view accountID, const std::filesystem::path& dataFolder) {
    const std::string name = Format("{0}_{1}", SafeFileName(accountID), LocalTimeText("%Y_%m_%d_%I_%M_%S"));
    const std::filesystem::path path = dataFolder / "MatchTrace" / (name + ".zip");

    // Names the failed step in the log: "add" while encoding and packing, "commit" while writing.
    const char* stage = "add";
    try {
        const std::string archive = MakeZip({{Format("{0}_{1}.bytes", SafeFileName(roomID), name), Encode(trace)}});
        stage = "commit";
        WriteFile(path, archive);
    } catch (const std::exception& error) {
        Debug::LogErrorFormat("Exception on {0} zip file.\n{1}", stage, error.what());
    }
    // The path is returned even after an error, so it doesn't prove that the file exists.
    return path;
}

}  // namespace hc
