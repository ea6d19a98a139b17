// Uploads a file to an FTP server.
#pragma once

#include <filesystem>
#include <string>

namespace hc {

struct FtpHelper {
    // The file appears under its own name only when all of it is there. Waits for the end; throws Error on failure, and
    // then leaves nothing behind. Does nothing without a target folder.
    static void UploadFile(const std::filesystem::path& file, const std::string& targetFolder, const std::string& host,
                           const std::string& userName, const std::string& password);
};

}  // namespace hc
