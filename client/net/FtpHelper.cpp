/*
 * Uploads through curl in one request with two stages: the bytes go to a temporary name, then
 * commands rename the file, so that a half-written file never has the final name. If this fails, a
 * second request tries to delete the temporary file. FtpRequest holds what both requests share:
 * the login, and a list of commands that curl runs before or after the transfer.
 */
#include "client/net/FtpHelper.h"

#include <curl/curl.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <ctime>
#include <memory>
#include <random>

#include "base/Clock.h"
#include "base/Errors.h"
#include "base/Format.h"
#include "base/Text.h"
#include "client/net/sockets/CurlHandle.h"

namespace hc {
namespace {

// Returns a name that no other upload has: a random id and the local time.
std::string TemporaryName() {
    std::random_device random;
    std::string name;
    for (int i = 0; i < 4; ++i) FormatTo(name, "{0:x8}", uint32_t{random()});
    // Splits the 32 hex digits into groups of 8-4-4-4-12. Each position counts the hyphens already
    // inserted.
    for (const size_t at : {8, 13, 18, 23}) name.insert(at, "-");
    const std::time_t now = Clock::UnixSeconds();
    std::tm local{};
    localtime_r(&now, &local);
    std::array<char, 32> time{};
    std::strftime(time.data(), time.size(), "_%Y_%m_%d_%H_%M_%S", &local);
    return name + time.data() + ".txt";
}

// Throws ArgumentError for control characters. Names become part of FTP commands, which end at a line break.
void CheckName(const std::string& name) {
    // As signed characters, the bytes of non-ASCII UTF-8 letters would be negative and count as
    // control characters.
    if (std::any_of(name.begin(), name.end(), [](unsigned char letter) { return letter < ' '; })) {
        throw ArgumentError("A name on an FTP server has no control characters.");
    }
}

std::string Escape(CURL* curl, std::string_view path) {
    const std::unique_ptr<char, void (*)(void*)> escaped(
        curl_easy_escape(curl, path.data(), static_cast<int>(path.size())), curl_free);
    // curl escapes slashes too, but they must still separate folders: "a/b c" becomes "a%2Fb%20c",
    // then "a/b%20c".
    return ReplaceAll(escaped.get(), "%2F", "/");
}

class FtpRequest {
public:
    FtpRequest(const std::string& host, const std::string& path, const std::string& userName,
               const std::string& password) {
        m_curl.Set(CURLOPT_URL, ("ftp://" + host + "/" + Escape(m_curl.get(), path)).c_str());
        m_curl.Set(CURLOPT_PROTOCOLS_STR, "ftp");
        m_curl.Set(CURLOPT_USERNAME, userName.c_str());
        m_curl.Set(CURLOPT_PASSWORD, password.c_str());
        m_curl.Set(CURLOPT_USE_SSL, long{CURLUSESSL_TRY});  // encrypts if the server can, to protect the password
    }

    void Command(const std::string& command) {
        // Appending to a list returns its unchanged head, so without release(), reset() would free
        // the list that it is given.
        m_commands.reset(curl_slist_append(m_commands.release(), command.c_str()));
    }
    void Perform(CURLoption whenCommands) {
        // curl doesn't copy the list, so it must live until the transfer ends.
        m_curl.Set(whenCommands, m_commands.get());
        m_curl.Perform();
    }

    CurlHandle m_curl;

private:
    std::unique_ptr<curl_slist, void (*)(curl_slist*)> m_commands{nullptr, curl_slist_free_all};
};

}  // namespace

void FtpHelper::UploadFile(const std::filesystem::path& file, const std::string& targetFolder, const std::string& host,
                           const std::string& userName, const std::string& password) {
    const std::string folder(Trim(targetFolder));
    if (folder.empty()) return;
    const std::string name = file.filename().string();
    CheckName(folder);
    CheckName(name);
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> content(std::fopen(file.c_str(), "rb"), std::fclose);
    if (!content) throw MissingError(Format("{0} can't be read.", file.string()));

    const std::string temporary = TemporaryName();
    try {
        FtpRequest upload(host, folder + "/" + temporary, userName, password);
        upload.m_curl.Set(CURLOPT_UPLOAD, 1L);
        upload.m_curl.Set(CURLOPT_READDATA, content.get());
        upload.m_curl.Set(CURLOPT_INFILESIZE_LARGE, static_cast<curl_off_t>(std::filesystem::file_size(file)));
        // These commands run after the transfer, when curl has already changed to the target
        // folder, so the names need no folder.
        upload.Command("RNFR " + temporary);
        upload.Command("RNTO " + name);
        upload.Perform(CURLOPT_POSTQUOTE);
    } catch (const std::exception&) {
        try {
            FtpRequest removal(host, "", userName, password);
            // The URL names no file, so without this curl would list the directory.
            removal.m_curl.Set(CURLOPT_NOBODY, 1L);
            // Runs before curl changes folders, so the path starts at the login folder.
            removal.Command("DELE " + folder + "/" + temporary);
            removal.Perform(CURLOPT_QUOTE);
        } catch (const Error&) {
            // The partial upload can't be deleted, because nothing was uploaded, or because the server is gone. The
            // upload's own error says more, and is rethrown below.
        }
        // Rethrows the upload's error, because the inner handler has ended by now.
        throw;
    }
}

}  // namespace hc
