// Sets up ConfigManager for the client. It registers all tables, loads their files from the package that the first
// scene has loaded or from the game's own resources, and copies settings into GlobalConst once all tables are parsed.
#pragma once

#include <string>

#include "matchcore/config/ConfigManager.h"

namespace hc {

class ClientConfigCustomizer : public ConfigManager::ICustomizer {
public:
    void StartCoroutine(Routine routine) override;
    void RegisterConfigs(ConfigManager& manager) override;
    void OnComplete() override;
    ConfigContent LoadText(const std::string& fileName) override;
    ConfigContent LoadBytes(const std::string& fileName) override { return LoadText(fileName); }
    // Called once all tables are parsed. Frees the texts from which they were parsed.
    void Clear() override;

private:
    ConfigManager* mMgr = nullptr;
};

}  // namespace hc
