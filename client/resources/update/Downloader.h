// Downloads a file into a folder, and continues an earlier download that was interrupted. Download() first writes the
// data to a ".tmp" file beside the target, so even a power cut never leaves an incomplete file with the target's name.
// The functions only return when they are done, so call them on a worker thread.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <limits>
#include <stop_token>
#include <string>

namespace hc {

class Downloader {
public:
    Downloader(const std::string& address, const std::filesystem::path& directory);

    // Both callbacks run on the caller's thread. `totalSize` is 0 while it is unknown.
    std::function<void(int64_t currentSize, int64_t totalSize)> onDownLoadPeracent;
    std::function<void(const std::string& url)> onDownFinished;
    // Largest size that is accepted. A longer file is the wrong one: the download then fails, and `isTooLong` is set.
    int64_t mostBytes = std::numeric_limits<int64_t>::max();
    bool isTooLong = false;

    // Returns true if the complete file is there afterwards. An error is logged.
    bool Download(std::stop_token stop = {});
    // Downloads from an FTP server, directly into the target file.
    bool FtpDownLoad();

    const std::filesystem::path& FilePath() const { return filePath; }
    // Returns a size as text, such as "1.50MB".
    static std::string GetSizeStr(int64_t bytes);
    static void ChangeFileName(const std::filesystem::path& source, const std::filesystem::path& target);

private:
    class Part;

    void Fetch(const std::filesystem::path& file, const std::stop_token& stop);
    void Store(Part& part, std::string_view bytes);
    bool Try(const std::function<void()>& transfer);

    std::string url;
    std::filesystem::path filePath;
    int64_t totalSize = 0;
};

// Downloads a complete file. It neither continues an earlier download nor reports progress.
struct DownLoadManager {
    static bool LoadFile(const std::string& url, const std::filesystem::path& path);
};

}  // namespace hc
