/*
 * Encodes a match trace and packs it as the single entry of a zip archive named after the account
 * and the local time. libzip reads the content only when the archive is closed, so the encoded
 * bytes must outlive the commit. An exception on the way skips the commit, and the archive's
 * destructor then discards it.
 */
#include "client/session/TraceArchive.h"

#include <zip.h>

#include "base/Debug.h"
#include "base/Errors.h"
#include "client/session/FileNames.h"
#include "client/session/ISessionHost.h"
#include "schema/codec/Codec.h"
#include "schema/msg/MatchTrace.h"

namespace hc {

namespace {

// An archive that is written when it is committed, and dropped when it never is.
class ZipFile {
public:
    explicit ZipFile(const std::filesystem::path& path) {
        int code = 0;
        m_zip = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, &code);
        if (m_zip) return;
        zip_error_t error;
        zip_error_init_with_code(&error, code);
        // Copies the text first, because zip_error_fini may free the memory that holds it.
        const std::string reason = zip_error_strerror(&error);
        zip_error_fini(&error);
        throw Error(reason);
    }
    ~ZipFile() {
        if (m_zip) zip_discard(m_zip);
    }
    ZipFile(const ZipFile&) = delete;
    ZipFile& operator=(const ZipFile&) = delete;

    // The content must stay until the archive is committed.
    void Add(const std::string& name, std::string_view content) {
        zip_source_t* source = zip_source_buffer(m_zip, content.data(), content.size(), 0);
        const zip_int64_t index = source ? zip_file_add(m_zip, name.c_str(), source, ZIP_FL_ENC_UTF_8) : -1;
        if (index < 0) {
            // The archive owns the source only after zip_file_add has succeeded, so it is freed
            // here. A null source is ignored.
            zip_source_free(source);
            throw Error(zip_strerror(m_zip));
        }
        zip_set_file_compression(m_zip, static_cast<zip_uint64_t>(index), ZIP_CM_DEFLATE, 0);
    }
    void Commit() {
        // A successful zip_close frees the handle, so the destructor mustn't touch it again. After
        // a failure the handle remains, and the destructor discards it.
        if (zip_close(m_zip) != 0) throw Error(zip_strerror(m_zip));
        m_zip = nullptr;
    }

private:
    zip_t* m_zip;
};

}  // namespace

std::filesystem::path SaveTraceDataToFile(const msg::MatchTraceData& trace, std::string_view room_id,
                                          const ISessionHost& host) {
    const char* const kTime = "%Y_%m_%d_%I_%M_%S";
    const std::string account = FileNamePart(host.accountID());
    const std::filesystem::path folder = host.dataFolder() / "MatchTrace";
    const std::filesystem::path path = folder / Format("{0}_{1}.zip", account, LocalTimeText(host.now(), kTime));

    // Encoding, creating the folder and opening the archive also count as "add" in the log.
    const char* stage = "add";
    try {
        const std::string content = Encode(trace);
        const std::string entry =
            Format("{0}_{1}_{2}.bytes", FileNamePart(room_id), account, LocalTimeText(host.now(), kTime));
        std::filesystem::create_directories(folder);
        ZipFile zip(path);
        zip.Add(entry, content);
        stage = "commit";
        zip.Commit();
    } catch (const std::exception& error) {
        Debug::LogErrorFormat("Exception on {0} zip file.\n{1}", stage, error.what());
    }
    return path;
}

}  // namespace hc
