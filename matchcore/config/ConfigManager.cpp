/*
 * Owns the tables and brings their groups to the parsed state in one of two ways. ParseGroupSync()
 * parses a whole group within the call. QueueParseGroupAsync() only puts it in a queue, from which
 * Update() takes one group at a time and starts ParseGroupCo() as a coroutine. Both ways share the
 * queue's lock, the mark for the current group and the count of pending files, which the tables'
 * events lower. Initialize() must come first, because it sets the customizer that loads files and
 * runs coroutines.
 */
#include "matchcore/config/ConfigManager.h"

#include <algorithm>
#include <chrono>

namespace hc {

namespace {

using Clock = std::chrono::steady_clock;

int64_t MillisecondsSince(Clock::time_point start) {
    return std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now() - start).count();
}

// Returns whether a group is parsed, is being parsed (`current`) or is in the queue. The caller must hold the queue's
// lock.
bool IsRequested(EnumConfigGroup group, const ConfigManager& tables, EnumConfigGroup current,
                 const std::deque<EnumConfigGroup>& queue) {
    return tables.IsGroupParsed(group) || current == group || std::ranges::count(queue, group) > 0;
}

}  // namespace

ConfigManager::ConfigManager() = default;
ConfigManager::~ConfigManager() = default;

void ConfigManager::Initialize(ICustomizer& customizer) {
    if (m_initialized) {
        Debug::LogError("ConfigManager is initialized.");
        return;
    }
    // Must be set before RegisterConfigs(): RegisterConfig() refuses to work without it, and Add()
    // passes it to each table as its loader.
    m_customizer = &customizer;
    // True only if an earlier call registered tables but didn't reach the end, for example because
    // RegisterConfigs() threw.
    if (!m_configs.empty()) {
        m_subscriptions.clear();
        m_inOrder.clear();
        m_configs.clear();
        Debug::LogError("ConfigManager Register 2 time!!!");
    }
    m_groups = {};
    customizer.RegisterConfigs(*this);
    m_initialized = true;
}

void ConfigManager::Add(EnumConfigGroup group, std::unique_ptr<ConfigBase> config, std::type_index type) {
    config->loader = m_customizer;
    m_subscriptions.push_back(config->onFileParsed.Add([this] { --m_pendingFileCount; }));
    GroupInfo& info = groupInfo(group);
    info.configs.push_back(config.get());
    // Taken now, because Parse() empties the table's file list, and fileCount() would then be 0.
    info.totalFileCount += static_cast<int32_t>(config->fileCount());
    m_inOrder.push_back(config.get());
    // Comes last, because the move empties `config`. The plain pointers stored above stay valid,
    // since the table itself doesn't move.
    m_configs.emplace(type, std::move(config));
}

ConfigBase* ConfigManager::Find(std::type_index type) const {
    const auto at = m_configs.find(type);
    return at == m_configs.end() ? nullptr : at->second.get();
}

ConfigBase* ConfigManager::GetConfigByType(std::type_index type) const {
    if (ConfigBase* config = Find(type)) return config;
    Debug::AssertFormat(false, "No config module:{0}", ConfigBase::NameOf(type));
    return nullptr;
}

void ConfigManager::LoadGroup(EnumConfigGroup group) {
    // Optional: a table that isn't loaded yet loads its files when it is parsed. Loading a group
    // in advance takes that time out of the parsing.
    for (ConfigBase* config : groupInfo(group).configs) config->Load();
}

void ConfigManager::ParseGroupSync(EnumConfigGroup group) {
    GroupInfo& info = groupInfo(group);
    {
        const std::lock_guard guard(m_queueLock);
        // If the group is in the queue or being parsed, the call returns without waiting, so the
        // group may not be ready yet.
        if (IsRequested(group, *this, m_curParsingGroup, m_asyncParseQ)) return;
        m_curParsingGroup = group;
    }
    // Added before parsing, because each file subtracts one. Otherwise the count would fall below
    // 0, which IsParsing() reports as an error.
    m_pendingFileCount += info.totalFileCount;
    Debug::LogFormat("Begin parse config group:{0}", group);
    const auto start = Clock::now();
    for (ConfigBase* config : info.configs) config->Parse();
    Debug::LogFormat("End parse config group:{0}, time:{1}", group, MillisecondsSince(start));
    {
        const std::lock_guard guard(m_queueLock);
        info.isParsed = true;
        // `Count` stands for no group, and lets Update() take the next one from the queue.
        m_curParsingGroup = EnumConfigGroup::Count;
        ++m_parsedGroupCount;
    }
    CheckCompletion();
}

void ConfigManager::QueueParseGroupAsync(EnumConfigGroup group) {
    const std::lock_guard guard(m_queueLock);
    Debug::LogFormat("Cur parsing group:{0}", m_curParsingGroup);
    if (!m_customizer) return Debug::LogError("Set customizer before async parse.");
    if (IsRequested(group, *this, m_curParsingGroup, m_asyncParseQ)) return;
    m_asyncParseQ.push_back(group);
    // Still under the lock, so that Update() can't start the group before its files are counted.
    // With groups of 3 and 5 files in the queue, the count is 8, and 7 after the first file.
    m_pendingFileCount += groupInfo(group).totalFileCount;
}

void ConfigManager::Update() {
    EnumConfigGroup next = EnumConfigGroup::Count;
    {
        const std::lock_guard guard(m_queueLock);
        if (m_curParsingGroup == EnumConfigGroup::Count && !m_asyncParseQ.empty()) {
            // Takes the group from the queue and marks it as being parsed under the same lock. Otherwise another thread
            // could find it in neither place.
            next = m_curParsingGroup = m_asyncParseQ.front();
            m_asyncParseQ.pop_front();
        }
    }
    // Started after the lock is released. A group without tables never waits, so its coroutine can
    // run straight to its end, where it takes the same lock, and std::mutex can't be locked twice
    // by one thread.
    if (next != EnumConfigGroup::Count) m_customizer->StartCoroutine(ParseGroupCo(next));
    CheckCompletion();
}

Routine ConfigManager::ParseGroupCo(EnumConfigGroup group) {
    GroupInfo& info = groupInfo(group);
    Debug::LogFormat("Begin parse config group:{0} (Coroutine)", group);
    const auto start = Clock::now();
    for (ConfigBase* config : info.configs) co_await config->ParseCo();
    Debug::LogFormat("End parse config group:{0}, time:{1} (Coroutine)", group, MillisecondsSince(start));
    // Taken after the last co_await, so that the lock is never held while the coroutine is
    // suspended. Completion is left to the check in Update().
    const std::lock_guard guard(m_queueLock);
    info.isParsed = true;
    m_curParsingGroup = EnumConfigGroup::Count;
    ++m_parsedGroupCount;
}

void ConfigManager::CheckCompletion() {
    // `Count` is the last enumerator, so its value is the number of groups, 5. A group without
    // tables must be requested too, or the total is never reached.
    if (m_completed || m_parsedGroupCount != static_cast<int32_t>(EnumConfigGroup::Count)) return;
    m_completed = true;  // set first, so that a failing OnComplete() isn't called again in every frame
    m_customizer->Clear();
    m_customizer->OnComplete();
}

bool ConfigManager::IsGroupRequestedParsing(EnumConfigGroup group) {
    const std::lock_guard guard(m_queueLock);
    return IsRequested(group, *this, m_curParsingGroup, m_asyncParseQ);
}

// Files of queued groups count as well. After the last file this turns false, a little before
// ParseGroupCo() marks the group as parsed.
bool ConfigManager::IsParsing() const {
    Debug::Assert(m_pendingFileCount >= 0, "ConfigManager.pendingFileCount error.");
    return m_pendingFileCount != 0;
}

std::vector<core::FileMD5> ConfigManager::GetMD5Map() const {
    std::vector<core::FileMD5> list;
    for (const GroupInfo& info : m_groups) {
        for (const ConfigBase* config : info.configs) {
            // Tables that were parsed by ParseGroupSync() add nothing, because Parse() has cleared
            // their file lists.
            for (core::FileMD5& file : config->GetMD5Map()) list.push_back(std::move(file));
        }
    }
    return list;
}

void ConfigManager::PrintMemoryUsage(const std::function<void(std::string_view line)>& write) const {
    for (const ConfigBase* config : m_inOrder) {
        // Converted before the division, since integers would lose the fraction: 524288 bytes are
        // 0.5, not 0.
        const float megabytes = static_cast<float>(config->memorySize()) / 1024 / 1024;
        write(Format("Memory usage by parsing. {0} | {1}", config->typeName(), megabytes));
    }
}

}  // namespace hc
