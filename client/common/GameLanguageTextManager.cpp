/*
 * Looks up a text in the version check's own package while that is loaded, and in LanguageConfig
 * after unload().
 */
#include "client/common/GameLanguageTextManager.h"

#include "matchcore/config/ConfigManager.h"

namespace hc {

std::string GameLanguageTextManager::GetInfoByName(std::string_view name) const {
    if (constStringConfig) return TextOrKey(*constStringConfig, name);
    const auto* table = ConfigManager::Instance().TryGetConfig<LanguageConfig>();
    // Without either source the name itself is shown.
    return table ? table->GetInfoByName(name) : std::string(name);
}

}  // namespace hc
