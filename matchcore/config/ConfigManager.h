// The registry of all tables, which are looked up by type: ConfigManager::GetConfig<CommonConfig>(). Each table belongs
// to a load group. `Pre` is parsed before login. The other groups follow, one file per frame, while a loading screen
// shows the progress. When all groups are parsed, ICustomizer::OnComplete() is called once.
#pragma once

#include <array>
#include <atomic>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "base/Debug.h"
#include "base/Singleton.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

enum class EnumConfigGroup : int32_t {
    Pre,     // needed before login
    Common,  // roster and general tables
    Hall,    // screens outside a match
    Match,   // the match engine
    Tavik,   // sharing on social networks
    Count,
};
HC_ENUM_NAMES(EnumConfigGroup, Pre, Common, Hall, Match, Tavik, Count)

class ConfigManager : public Singleton<ConfigManager> {
public:
    // Implemented by the program: registers the tables, reads their files and runs coroutines.
    class ICustomizer : public ConfigBase::IConfigLoader {
    public:
        virtual void StartCoroutine(Routine routine) = 0;
        virtual void RegisterConfigs(ConfigManager& manager) = 0;
        virtual void OnComplete() = 0;
    };

    struct GroupInfo {
        std::vector<ConfigBase*> configs;  // in order of registration, which is the order of parsing
        int32_t totalFileCount = 0;
        bool isParsed = false;
    };

    ConfigManager();
    ~ConfigManager();

    // Registers the customizer's tables. The customizer isn't owned.
    void Initialize(ICustomizer& customizer);
    template <class T>
    void RegisterConfig(EnumConfigGroup group) {
        if (!m_customizer) {
            Debug::LogError("Set customizer before register configs.");
        } else if (const ConfigBase* known = Find(typeid(T))) {
            Debug::LogErrorFormat("Config type {0} repeatedly registered.", known->typeName());
        } else {
            Add(group, std::make_unique<T>(), typeid(T));
        }
    }

    // Returns the table with that type. If it isn't registered, logs an error and returns nullptr. A table that isn't
    // parsed yet is empty.
    template <class T>
    static T* GetConfig() {
        ConfigBase* config = Instance().GetConfigByType(typeid(T));
        if (!config) Debug::AssertFormat(false, "Error config type, module:{0}", ConfigBase::NameOf(typeid(T)));
        return static_cast<T*>(config);
    }
    template <class T>
    T* TryGetConfig() const {
        return static_cast<T*>(Find(typeid(T)));
    }
    ConfigBase* GetConfigByType(std::type_index type) const;

    void LoadGroup(EnumConfigGroup group);
    void ParseGroupSync(EnumConfigGroup group);
    // Queues a group. Its files are then parsed one per frame. May be called from any thread.
    void QueueParseGroupAsync(EnumConfigGroup group);
    // The frame loop calls this once a frame.
    void Update();

    const GroupInfo& group(EnumConfigGroup group) const { return m_groups[static_cast<size_t>(group)]; }
    bool IsGroupParsed(EnumConfigGroup group) const { return this->group(group).isParsed; }
    bool IsGroupRequestedParsing(EnumConfigGroup group);
    bool IsParsing() const;
    int32_t pendingFileCount() const { return m_pendingFileCount; }
    bool initialized() const { return m_initialized; }

    std::vector<core::FileMD5> GetMD5Map() const;
    void PrintMemoryUsage(const std::function<void(std::string_view line)>& write) const;

private:
    ConfigBase* Find(std::type_index type) const;
    void Add(EnumConfigGroup group, std::unique_ptr<ConfigBase> config, std::type_index type);
    Routine ParseGroupCo(EnumConfigGroup group);
    void CheckCompletion();
    GroupInfo& groupInfo(EnumConfigGroup group) { return m_groups[static_cast<size_t>(group)]; }

    std::array<GroupInfo, static_cast<size_t>(EnumConfigGroup::Count)> m_groups;
    std::unordered_map<std::type_index, std::unique_ptr<ConfigBase>> m_configs;
    std::vector<ConfigBase*> m_inOrder;
    std::vector<Subscription> m_subscriptions;
    std::mutex m_queueLock;
    std::deque<EnumConfigGroup> m_asyncParseQ;
    EnumConfigGroup m_curParsingGroup = EnumConfigGroup::Count;
    std::atomic<int32_t> m_parsedGroupCount = 0;
    std::atomic<int32_t> m_pendingFileCount = 0;
    bool m_completed = false;
    bool m_initialized = false;
    ICustomizer* m_customizer = nullptr;
};

}  // namespace hc
