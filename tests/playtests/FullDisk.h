// A disk that takes nothing more. While one lives, every write below its folder fails as on a full disk, whoever it is
// that writes: this program has its own `write` and `mkdir`, which stand before the system's for the standard library and
// SQLite, too.
#pragma once

#include <filesystem>
#include <string>

namespace hc {

class FullDisk {
public:
    explicit FullDisk(const std::filesystem::path& folder);
    ~FullDisk();
    FullDisk(const FullDisk&) = delete;
    FullDisk& operator=(const FullDisk&) = delete;

    // How often it has refused something.
    int refusals() const;

private:
    const std::string m_folder;
};

}  // namespace hc
