// The game's tables for programs without a client: reads them from a folder as it was assembled by the build, and
// drives the registry. Tools, tests and benchmarks begin with
//
//     DataFolder data;           // build/data, beside the running program
//     data.LoadAll();
#pragma once

#include <filesystem>
#include <unordered_map>

#include "matchcore/config/ConfigManager.h"
#include "matchcore/engine/RegisterMatchConfigs.h"

namespace hc {

class DataFolder : public ConfigManager::ICustomizer {
public:
    // The folder "data" beside the program's own; the environment variable HC_DATA names another.
    static std::filesystem::path DefaultFolder();

    // Begins a fresh registry and registers tables: those of the match engine, unless it is given a longer list.
    using TableList = void (*)(ConfigManager& manager);
    explicit DataFolder(std::filesystem::path folder = DefaultFolder(), TableList tables = RegisterMatchConfigs);
    ~DataFolder() override;

    // Loads and parses all groups at once.
    void LoadAll();

    // The file behind a table's bare name; empty when there is none.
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
    TableList m_tables;
    std::unordered_map<std::string, std::filesystem::path> m_files;  // by lower-case bare name
    RoutineRunner m_routines;
};

}  // namespace hc
