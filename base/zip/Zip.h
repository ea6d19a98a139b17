// Zip archives: made in memory from a list of files, and read entry by entry. Names are UTF-8, and are handed out as
// they stand: whoever makes paths of them must check them first.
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

// The same entries always give the same bytes. Throws Error for a name that stands twice.
std::string MakeZip(const std::vector<ZipEntry>& entries, Packing packing = Packing::Deflated);

// Everything here throws FormatError for an archive that is none, or damaged.
class ZipReader {
public:
    static ZipReader OfFile(const std::filesystem::path& file);
    // The bytes must outlive the reader.
    static ZipReader OfBytes(std::string_view bytes);

    size_t count() const;
    std::string name(size_t index) const;  // that of a folder ends in "/"
    void Read(size_t index, const std::function<void(std::string_view block)>& take) const;
    std::string Read(size_t index) const;

private:
    explicit ZipReader(zip* archive);

    std::unique_ptr<zip, void (*)(zip*)> m_archive;
};

}  // namespace hc
