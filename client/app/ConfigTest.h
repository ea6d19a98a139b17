// A report on the tables for developers: how much memory each takes.
#pragma once

#include <filesystem>

namespace hc {

struct ConfigTest {
    // Writes "ConfigMemory.txt" into the folder, in place of an older report.
    static void WriteMemoryReport(const std::filesystem::path& folder);
};

}  // namespace hc
