// Fetches one file from the web into a folder, and goes on where an earlier try has stopped. What has arrived waits in
// a ".tmp" file beside the target, so a file under the target's name is always a whole one. It returns only when it is
// done: call it on a thread beside the frames.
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

    // Both run on the caller's thread. The total is 0 while the server hasn't told it.
    std::function<void(int64_t currentSize, int64_t totalSize)> onDownLoadPeracent;
    std::function<void(const std::string& url)> onDownFinished;
    // A longer file isn't the one that we want: the transfer ends there.
    int64_t mostBytes = std::numeric_limits<int64_t>::max();
    bool isTooLong = false;

    // True when the whole file is there afterwards; why not is in the log.
    bool Download(std::stop_token stop = {});
    // The same from an FTP server, straight into the target.
    bool FtpDownLoad();

    const std::filesystem::path& FilePath() const { return filePath; }
    // "1.50MB"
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

// Fetches a whole file at once, without resuming and without progress.
struct DownLoadManager {
    static bool LoadFile(const std::string& url, const std::filesystem::path& path);
};

}  // namespace hc
