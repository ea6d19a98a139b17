// Uploads a file to an FTP server.
#pragma once

#include <filesystem>
#include <string>

namespace hc {

struct FtpHelper {
    // Uploads under a temporary name, and renames the file once it is complete. Blocks until then. On failure, tries to
    // delete the partial upload, and throws Error. Does nothing if `targetFolder` is blank.
    static void UploadFile(const std::filesystem::path& file, const std::string& targetFolder, const std::string& host,
                           const std::string& userName, const std::string& password);
};

}  // namespace hc
