#include "client/debug/ConfigTest.h"

#include <utility>

#include "base/Files.h"
#include "client/common/GlobalConst.h"
#include "client/debug/log/Controls.h"
#include "client/resources/ResourceLoadManager.h"
#include "matchcore/config/ConfigManager.h"
#include "stage/touch/TouchInput.h"

namespace hc {

void ConfigTest::WriteMemoryReport(const std::filesystem::path& folder) {
    std::string report;
    ConfigManager::Instance().PrintMemoryUsage([&](std::string_view line) { report.append(line) += '\n'; });
    WriteFile(folder / "ConfigMemory.txt", report);
}

void ConfigTest::OnUpdate(const StageTime&) {
    constexpr std::pair<Key, EnumConfigGroup> kGroups[] = {{Key::P, EnumConfigGroup::Pre},
                                                           {Key::C, EnumConfigGroup::Common},
                                                           {Key::H, EnumConfigGroup::Hall},
                                                           {Key::M, EnumConfigGroup::Match}};
    for (const auto& [key, group] : kGroups) {
        if (controls::IsShortcutPressed(key)) ConfigManager::Instance().QueueParseGroupAsync(group);
    }
    if (controls::IsShortcutPressed(Key::G))
        ResourceLoadManager::Instance().UnLoadResource(ResourceTag::etConfigRes, false, true);
    if (controls::IsShortcutPressed(Key::O)) WriteMemoryReport(GlobalConst::PersistentDataPath());
}

}  // namespace hc
