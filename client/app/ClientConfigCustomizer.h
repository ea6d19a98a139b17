// The client's side of the table registry: it knows every table, fetches their files from the downloaded package or
// from the game's own resources, and copies settings into the client's constants when everything is read.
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
    // All tables are read: their texts and their package go.
    void Clear() override;

private:
    ConfigManager* mMgr = nullptr;
};

}  // namespace hc
