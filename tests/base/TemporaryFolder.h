// Creates an empty folder, and deletes it with all its contents when this object is destroyed.
#pragma once

#include <cstdlib>
#include <filesystem>
#include <string>

#include "base/Errors.h"

namespace hc {

class TemporaryFolder {
public:
    explicit TemporaryFolder(const std::filesystem::path& parent = std::filesystem::temp_directory_path()) {
        std::string name = parent / "halfcourt-XXXXXX";
        if (!mkdtemp(name.data())) throw Error("Can't make a folder for the test.");
        m_path = name;
    }
    ~TemporaryFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(m_path, ignored);
    }
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    const std::filesystem::path& path() const { return m_path; }
    std::filesystem::path operator/(const std::filesystem::path& below) const { return m_path / below; }

private:
    std::filesystem::path m_path;
};

}  // namespace hc
