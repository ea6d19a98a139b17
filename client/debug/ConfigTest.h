// Keyboard shortcuts for testing how tables are loaded. P, C, H and M queue the groups Pre, Common, Hall and Match for
// parsing. G unloads the tables' bundles, and frees unused assets. O writes a list of the tables.
#pragma once

#include <filesystem>

#include "stage/objects/Component.h"

namespace hc {

class ConfigTest : public Component {
public:
    // Writes "ConfigMemory.txt" into the folder, in place of an older report.
    static void WriteMemoryReport(const std::filesystem::path& folder);

protected:
    void OnUpdate(const StageTime& time) override;
};

}  // namespace hc
