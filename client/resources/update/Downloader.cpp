/*
 * Transfers one file by HTTP or FTP and appends the bytes to what an earlier attempt left on disk.
 * Download() fetches into a temporary file, syncs it and renames it to the target, while
 * FtpDownLoad() appends to the target itself. Both run inside Try(), which turns exceptions into a
 * logged `false`. Both hand received blocks to Store(), which enforces the size limit, writes, and
 * reports progress. The size of the open Part decides where a transfer resumes.
 */
#include "client/resources/update/Downloader.h"

#include <fstream>

#include "base/Debug.h"
#include "base/Files.h"
#include "base/Text.h"
#include "client/net/sockets/CurlHandle.h"
#include "client/net/sockets/Network.h"
#include "client/resources/format/ResourceFile.h"

namespace hc {

namespace fs = std::filesystem;

// A file that is partly downloaded, to which more bytes are appended.
class Downloader::Part {
public:
    // Append mode creates a missing file, so file_size() finds one afterwards and gives 0 for a
    // new download.
    explicit Part(const fs::path& file) : m_file(file), m_stream(file, std::ios::binary | std::ios::app) {
        Check();
        m_size = static_cast<int64_t>(fs::file_size(file));
    }

    int64_t size() const { return m_size; }
    // The flush makes a write error show up in this call, so `m_size` only grows for bytes that
    // the stream has passed on.
    void Append(std::string_view bytes) {
        m_stream << bytes << std::flush;
        Check();
        m_size += std::ssize(bytes);
    }
    // The stream stays open. In append mode the next write goes to the end of the file, which is
    // now its beginning, so no seek is needed.
    void Discard() {
        fs::resize_file(m_file, 0);
        m_size = 0;
    }

private:
    void Check() const {
        if (!m_stream) throw Error("Can't write the file " + m_file.string());
    }

    fs::path m_file;
    std::ofstream m_stream;
    int64_t m_size = 0;
};

// With an empty address, `filePath` stays empty and Try() later refuses to transfer anything.
Downloader::Downloader(const std::string& address, const fs::path& directory) : url(address) {
    if (url.empty()) {
        Debug::LogError("url is null or empty!!!");
        return;
    }
    filePath = directory / FileNameOf(url);
    Debug::LogFormat("url:{0}", url);
    Debug::LogFormat("filePath:{0}", filePath.string());
}

// `onDownFinished` is called outside the try block, so an exception from the callback reaches the
// caller and isn't logged as a failed transfer.
bool Downloader::Try(const std::function<void()>& transfer) {
    if (url.empty()) return false;
    try {
        transfer();
    } catch (const std::exception& exception) {
        Debug::LogErrorFormat("{0}: {1}", url, exception.what());
        return false;
    }
    if (onDownFinished) onDownFinished(url);
    return true;
}

bool Downloader::Download(std::stop_token stop) {
    // An existing target counts as complete, without a look at its size or content. Neither
    // callback runs then.
    if (std::error_code missing; fs::is_regular_file(filePath, missing)) return true;
    const fs::path temporary = filePath.string() + ".tmp";
    return Try([&] {
        try {
            Fetch(temporary, stop);
        } catch (const WebStatusError& refusal) {
            // HTTP status 416: the partial download is at least as long as the server's file, but may have other
            // content. So the download starts again.
            constexpr int kRangeRefused = 416;
            if (refusal.status != kRangeRefused) throw;
            // Without this, the second Fetch() would ask for the same range again. There is only
            // one retry: its errors go to Try().
            fs::remove(temporary);
            Fetch(temporary, stop);
        }
        // The content must be on disk before the rename gives it the final name. Syncing the
        // folder then makes the rename itself durable.
        SyncFile(temporary);
        ChangeFileName(temporary, filePath);
        SyncFolder(filePath.parent_path());
    });
}

void Downloader::Fetch(const fs::path& file, const std::stop_token& stop) {
    Part part(file);
    WebRequest request{.url = url, .isHttp10 = ToLower(url).starts_with("https")};
    if (part.size() > 0) request.from = part.size();
    request.onHead = [&](const WebHead& head) {
        // A server that doesn't support ranges sends the file from the beginning.
        if (!head.hasContentRange) part.Discard();
        // The announced length covers only the bytes still to come: with 300 bytes on disk and 700
        // announced, the total is 1000. This must follow Discard(), which sets the size to 0.
        totalSize = head.contentLength < 0 ? 0 : part.size() + head.contentLength;
        Debug::LogFormat("from:{0}   total size:{1}", part.size(), totalSize);
    };
    request.onBody = [&](std::string_view bytes) { Store(part, bytes); };
    Network::Current().Get(request, stop);
    // An unknown total is 0, so this test can't fail then. The partial file stays on disk for the
    // next attempt.
    if (part.size() < totalSize) throw Error("The transfer ended early.");
    Debug::Log("isFinished 222");
}

void Downloader::Store(Part& part, std::string_view bytes) {
    // Subtracting avoids the overflow that a sum could cause near the largest int64_t. With a
    // limit of 1000 and 900 bytes stored, a block of 101 is refused, and none of it is written.
    isTooLong = std::ssize(bytes) > mostBytes - part.size();
    if (isTooLong) throw Error(Format("The file is longer than {0} bytes.", mostBytes));
    part.Append(bytes);
    if (onDownLoadPeracent) onDownLoadPeracent(part.size(), totalSize);
}

bool Downloader::FtpDownLoad() {
    return Try([this] {
        Part part(filePath);
        CurlHandle curl;
        // Fixed before the transfer, because part.size() grows with each block and would inflate
        // the total computed below.
        const int64_t first = part.size();
        // No exception may pass through curl. After an error, returning 0 makes curl abort the transfer.
        auto take = [&](std::string_view bytes) -> size_t {
            curl_off_t rest = -1;
            curl_easy_getinfo(curl.get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &rest);
            totalSize = rest < 0 ? 0 : first + rest;
            try {
                Store(part, bytes);
            } catch (const std::exception&) {
                return 0;
            }
            return bytes.size();
        };
        using Take = decltype(take);
        curl.Set(CURLOPT_URL, url.c_str());
        curl.Set(CURLOPT_PROTOCOLS_STR, "ftp");
        curl.Set(CURLOPT_FTPPORT, "-");  // active mode: the server connects to us
        curl.Set(CURLOPT_RESUME_FROM_LARGE, curl_off_t{first});
        // Curl keeps only this pointer, so `take` must live until Perform() returns. The write
        // function casts it back to its type.
        curl.Set(CURLOPT_WRITEDATA, &take);
        curl.Set(
            CURLOPT_WRITEFUNCTION, +[](const char* bytes, size_t size, size_t count, void* taker) {
                return (*static_cast<Take*>(taker))({bytes, size * count});
            });
        curl.Perform();
    });
}

// Dividing as double keeps the fraction: 1572864 bytes are 1.5 times 1024 * 1024.
std::string Downloader::GetSizeStr(int64_t bytes) {
    return Format("{0:f2}MB", static_cast<double>(bytes) / 1024 / 1024);
}

// A missing source is skipped silently. An existing target file is replaced.
void Downloader::ChangeFileName(const fs::path& source, const fs::path& target) {
    if (fs::exists(source)) fs::rename(source, target);
}

// Only Error is caught here, unlike in Try(), so exceptions of other types reach the caller.
bool DownLoadManager::LoadFile(const std::string& url, const fs::path& path) {
    try {
        AtomicFileWriter file(path);
        Network::Current().Get({.url = url, .onBody = [&](std::string_view bytes) { file.Write(bytes); }});
        file.Finish();
        return true;
    } catch (const Error& error) {
        Debug::LogErrorFormat("{0}  {1}", error.what(), url);
        return false;
    }
}

}  // namespace hc
