// Reads tables from texts in the test itself, and records the errors that are logged meanwhile:
//
//     FakeLoader files = {{"Talent", "ID\tname\r\n12\tCalm\r\n"}};
//     const auto table = files.Read<TalentConfig>();
//     EXPECT_THAT(files.errors(), IsEmpty());
//
// If a test needs ConfigManager, pass the loader to ConfigManager::Initialize as the customizer.
#pragma once

#include <initializer_list>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "base/Debug.h"
#include "matchcore/config/ConfigManager.h"

namespace hc {

class FakeLoader : public ConfigManager::ICustomizer, private ILogger {
public:
    FakeLoader(std::initializer_list<std::pair<const std::string, std::string>> texts = {}) : files(texts) {
        Debug::set_logger(this);
    }
    ~FakeLoader() override { Debug::set_logger(nullptr); }
    FakeLoader(const FakeLoader&) = delete;
    FakeLoader& operator=(const FakeLoader&) = delete;

    // Reads a single table without ConfigManager. Look-ups in the table may log, too, so the loader must outlive it.
    template <class Table>
    std::unique_ptr<Table> Read() {
        auto table = std::make_unique<Table>();
        table->loader = this;
        table->Parse();
        return table;
    }

    // Registers tables with a new ConfigManager, and parses them in the order of the template arguments. Use this for
    // tables that need each other's rows.
    template <class... Tables>
    void Register() {
        registerConfigs = [](ConfigManager& manager) {
            (manager.RegisterConfig<Tables>(EnumConfigGroup::Common), ...);
        };
        ConfigManager::Destroy();
        ConfigManager::Instance().Initialize(*this);
        ConfigManager::Instance().ParseGroupSync(EnumConfigGroup::Common);
    }

    // Returns the errors that were logged since the last call.
    std::vector<std::string> TakeErrors() { return std::exchange(m_errors, {}); }
    const std::vector<std::string>& errors() const { return m_errors; }

    ConfigContent LoadText(const std::string& fileName) override {
        const auto at = files.find(fileName);
        if (at == files.end()) return {};
        return {at->second, "md5 of " + fileName};
    }
    ConfigContent LoadBytes(const std::string& fileName) override { return LoadText(fileName); }
    void Clear() override {}
    void StartCoroutine(Routine routine) override { routines.Start(std::move(routine), "tables"); }
    void RegisterConfigs(ConfigManager& manager) override {
        if (registerConfigs) registerConfigs(manager);
    }
    void OnComplete() override {
        if (onComplete) onComplete();
    }

    std::map<std::string, std::string> files;
    std::function<void(ConfigManager&)> registerConfigs;
    std::function<void()> onComplete;
    RoutineRunner routines;

private:
    bool enabled() const override { return true; }
    void Log(std::string_view) override {}
    void LogWarning(std::string_view) override {}
    void LogError(std::string_view message) override { m_errors.emplace_back(message); }

    std::vector<std::string> m_errors;
};

}  // namespace hc
