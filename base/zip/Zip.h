// Creates zip archives in memory, and reads them entry by entry. Names are UTF-8, and are returned unchecked: check
// them before you use them as paths.
#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct zip;

namespace hc {

struct ZipEntry {
    std::string name;
    std::string content;
};

enum class Packing { Stored, Deflated };

// Returns the archive. The same entries always give the same bytes. Throws Error if a name occurs twice.
std::string MakeZip(const std::vector<ZipEntry>& entries, Packing packing = Packing::Deflated);

// Reads an archive. All functions throw FormatError if the data isn't an archive, or is damaged.
class ZipReader {
public:
    static ZipReader OfFile(const std::filesystem::path& file);
    // The bytes must outlive the reader.
    static ZipReader OfBytes(std::string_view bytes);

    size_t count() const;
    std::string name(size_t index) const;  // a folder's name ends in "/"
    void Read(size_t index, const std::function<void(std::string_view block)>& take) const;
    std::string Read(size_t index) const;

private:
    explicit ZipReader(zip* archive);

    std::unique_ptr<zip, void (*)(zip*)> m_archive;
};

}  // namespace hc
