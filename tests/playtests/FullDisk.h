// Simulates a full disk: while an object of this class exists, every write below its folder fails with ENOSPC. That
// includes writes of the standard library and of SQLite, because this program defines its own `write` and `mkdir`,
// which replace the system's.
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

    // Returns how many writes and new folders have failed.
    int refusals() const;

private:
    const std::string m_folder;
};

}  // namespace hc
