#include "base/zip/Zip.h"

#include <zip.h>

#include <array>

#include "base/Errors.h"

namespace hc {

namespace {

using Source = std::unique_ptr<zip_source_t, decltype(&zip_source_free)>;

// Archives store a local time. It is always noon on 7 January 1980, so that equal entries give equal bytes.
constexpr uint16_t kHour = 12 << 11, kDate = 1 << 5 | 7;
// An archive without entries consists of this record only. The library would write nothing at all.
constexpr std::string_view kEndOfCentralDirectory = "PK\x05\x06";
constexpr size_t kEndOfCentralDirectorySize = 22;

struct ZipError : zip_error_t {
    ZipError() { zip_error_init(this); }
    ~ZipError() { zip_error_fini(this); }
    [[noreturn]] void Throw() { throw FormatError(zip_error_strerror(this)); }
};

// Opens an archive, which then shares the ownership of the source.
zip_t* OpenSource(const Source& source, int flags, ZipError& error) {
    zip_t* const archive = source ? zip_open_from_source(source.get(), flags, &error) : nullptr;
    if (!archive) error.Throw();
    zip_source_keep(source.get());
    return archive;
}

void AddEntry(zip_t* archive, const ZipEntry& entry, Packing packing) {
    zip_source_t* const content = zip_source_buffer(archive, entry.content.data(), entry.content.size(), 0);
    const zip_int64_t added = content ? zip_file_add(archive, entry.name.c_str(), content, ZIP_FL_ENC_UTF_8) : -1;
    if (added < 0) {
        zip_source_free(content);
        throw Error(entry.name + ": " + zip_strerror(archive));
    }
    constexpr zip_uint32_t kUsualEffort = 6;
    const auto index = static_cast<zip_uint64_t>(added);
    const bool isStored = packing == Packing::Stored;
    zip_set_file_compression(archive, index, isStored ? ZIP_CM_STORE : ZIP_CM_DEFLATE, isStored ? 0 : kUsualEffort);
    zip_file_set_dostime(archive, index, kHour, kDate, 0);
}

std::string BytesOf(zip_source_t* source) {
    zip_stat_t facts;
    if (zip_source_stat(source, &facts) != 0 || zip_source_open(source) != 0)
        throw Error("The archive couldn't be created.");
    std::string bytes(facts.size, '\0');
    zip_source_read(source, bytes.data(), bytes.size());
    zip_source_close(source);
    return bytes;
}

}  // namespace

std::string MakeZip(const std::vector<ZipEntry>& entries, Packing packing) {
    if (entries.empty())
        return std::string(kEndOfCentralDirectory)
            .append(kEndOfCentralDirectorySize - kEndOfCentralDirectory.size(), '\0');
    ZipError error;
    const Source memory(zip_source_buffer_create(nullptr, 0, 0, &error), zip_source_free);
    std::unique_ptr<zip_t, decltype(&zip_discard)> archive(OpenSource(memory, ZIP_TRUNCATE, error), zip_discard);
    for (const ZipEntry& entry : entries) AddEntry(archive.get(), entry, packing);
    if (zip_close(archive.get()) != 0) throw Error(zip_strerror(archive.get()));
    (void)archive.release();  // zip_close has freed it
    return BytesOf(memory.get());
}

ZipReader::ZipReader(zip* archive) : m_archive(archive, zip_discard) {}

ZipReader ZipReader::OfFile(const std::filesystem::path& file) {
    std::error_code unread;
    if (std::filesystem::file_size(file, unread) == 0) throw FormatError("The archive is an empty file.");
    ZipError error;
    const Source source(zip_source_file_create(file.c_str(), 0, -1, &error), zip_source_free);
    return ZipReader(OpenSource(source, ZIP_RDONLY, error));
}

ZipReader ZipReader::OfBytes(std::string_view bytes) {
    if (bytes.empty()) throw FormatError("The archive is an empty file.");
    ZipError error;
    const Source source(zip_source_buffer_create(bytes.data(), bytes.size(), 0, &error), zip_source_free);
    return ZipReader(OpenSource(source, ZIP_RDONLY, error));
}

size_t ZipReader::count() const {
    return static_cast<size_t>(zip_get_num_entries(m_archive.get(), 0));
}

std::string ZipReader::name(size_t index) const {
    const char* const text = zip_get_name(m_archive.get(), index, ZIP_FL_ENC_RAW);
    if (!text) throw FormatError(zip_strerror(m_archive.get()));
    return text;
}

void ZipReader::Read(size_t index, const std::function<void(std::string_view)>& take) const {
    const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> file(zip_fopen_index(m_archive.get(), index, 0),
                                                                  zip_fclose);
    if (!file) throw FormatError(zip_strerror(m_archive.get()));
    std::array<char, 16384> block;
    // Reads until zip_fread() returns 0, because only that last call checks the checksum.
    while (const zip_int64_t size = zip_fread(file.get(), block.data(), block.size())) {
        if (size < 0) throw FormatError(name(index) + ": " + zip_file_strerror(file.get()));
        take({block.data(), static_cast<size_t>(size)});
    }
}

std::string ZipReader::Read(size_t index) const {
    std::string content;
    Read(index, [&](std::string_view block) { content += block; });
    return content;
}

}  // namespace hc
