/*
 * Collects the lines that ConfigManager prints in one string, ends each with a newline and writes
 * the file once.
 */
#include "client/app/ConfigTest.h"

#include "base/Files.h"
#include "matchcore/config/ConfigManager.h"

namespace hc {

void ConfigTest::WriteMemoryReport(const std::filesystem::path& folder) {
    std::string report;
    ConfigManager::Instance().PrintMemoryUsage([&](std::string_view line) { report.append(line) += '\n'; });
    WriteFile(folder / "ConfigMemory.txt", report);
}

}  // namespace hc
