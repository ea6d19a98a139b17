// The client's side of the table registry: it knows every table, fetches their files from the downloaded package or
// from the game's own resources, and copies settings into the client's constants when everything is read.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "matchcore/config/ConfigManager.h"

namespace hc {

// Where table files come from.
class IConfigFiles {
public:
    virtual ~IConfigFiles() = default;
    // By bare name, without folder and extension; none when there is no such file.
    virtual std::optional<std::string> LoadConfig(const std::string& name) = 0;
    // Lets go of the texts that it holds.
    virtual void ClearConfigCache() = 0;
};

class ClientConfigCustomizer : public ConfigManager::ICustomizer {
public:
    // `resources` serves the files while there is no package. Neither is owned.
    ClientConfigCustomizer(IConfigFiles& resources, RoutineRunner& routines)
        : m_resources(resources), m_routines(routines) {}

    // The downloaded package, set while the client starts; gone when all tables are read.
    static inline std::unique_ptr<IConfigFiles> configBundle;

    void StartCoroutine(Routine routine) override { m_routines.Start(std::move(routine), "tables"); }
    void RegisterConfigs(ConfigManager& manager) override;
    void OnComplete() override;
    ConfigContent LoadText(const std::string& fileName) override;
    ConfigContent LoadBytes(const std::string& fileName) override { return LoadText(fileName); }
    void Clear() override;

private:
    IConfigFiles& m_resources;
    RoutineRunner& m_routines;
    ConfigManager* mMgr = nullptr;
};

}  // namespace hc
