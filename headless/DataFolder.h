// Loads the game's tables for programs without a client, from the data folder that the build makes. Tools, tests and
// benchmarks begin with
//
//     DataFolder data;           // the folder build/data
//     data.LoadAll();
#pragma once

#include <filesystem>
#include <unordered_map>

#include "matchcore/config/ConfigManager.h"
#include "matchcore/engine/RegisterMatchConfigs.h"

namespace hc {

class DataFolder : public ConfigManager::ICustomizer {
public:
    // Returns the folder that the environment variable HC_DATA names. By default, this is the folder "data" beside the
    // running program's folder.
    static std::filesystem::path DefaultFolder();

    using TableRegistrar = void (*)(ConfigManager& manager);
    // Creates a new ConfigManager and registers its tables. By default, these are the tables of the match engine.
    explicit DataFolder(std::filesystem::path folder = DefaultFolder(), TableRegistrar tables = RegisterMatchConfigs);
    ~DataFolder() override;

    // Loads and parses all tables.
    void LoadAll();

    // Returns the path of a table's file, or an empty path. `name` has no extension.
    std::filesystem::path PathOf(const std::string& name) const;
    const std::filesystem::path& folder() const { return m_folder; }

    ConfigContent LoadText(const std::string& fileName) override;
    ConfigContent LoadBytes(const std::string& fileName) override { return LoadText(fileName); }
    void Clear() override {}
    void StartCoroutine(Routine routine) override { m_routines.Start(std::move(routine), "tables"); }
    void RegisterConfigs(ConfigManager& manager) override;
    void OnComplete() override;

private:
    std::filesystem::path m_folder;
    TableRegistrar m_tables;
    std::unordered_map<std::string, std::filesystem::path> m_files;  // by the name in lower case, without its extension
    RoutineRunner m_routines;
};

}  // namespace hc
