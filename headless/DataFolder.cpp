/*
 * Indexes the folder's table files by name and serves their text to the ConfigManager. The index
 * is filled before Initialize, which receives this object as its source of files. The manager is
 * one shared instance, so a second DataFolder replaces the first one's tables, and the destructor
 * of either destroys the current manager.
 */
#include "headless/DataFolder.h"

#include <algorithm>
#include <cstdlib>

#include "base/Debug.h"
#include "base/Files.h"
#include "base/Text.h"
#include "base/digest/Md5.h"

namespace hc {

std::filesystem::path DataFolder::DefaultFolder() {
    if (const char* folder = std::getenv("HC_DATA")) return folder;
    return ProgramFolder().parent_path() / "data";
}

DataFolder::DataFolder(std::filesystem::path folder, TableRegistrar tables)
    : m_folder(std::move(folder)), m_tables(tables) {
    // The extensions of table files. All other files are an editor's backups, such as "RoleBase.txt~".
    constexpr std::string_view kExtensions[] = {"", ".txt", ".xml", ".bytes"};
    // With an error code, a folder that can't be opened gives an empty index instead of an
    // exception.
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator(m_folder, error)) {
        const bool isTable = std::ranges::count(kExtensions, entry.path().extension().string()) > 0;
        // "RoleBase.txt" is stored as "rolebase". If two files differ only in case or extension,
        // emplace keeps the one found first.
        if (isTable && entry.is_regular_file()) m_files.emplace(ToLower(entry.path().stem().string()), entry.path());
    }
    ConfigManager::Destroy();
    ConfigManager::Instance().Initialize(*this);
}

DataFolder::~DataFolder() {
    ConfigManager::Destroy();
}

void DataFolder::LoadAll() {
    ConfigManager& manager = ConfigManager::Instance();
    // Relies on the groups being numbered from 0 without gaps, with Count as the last value.
    for (int32_t group = 0; group < static_cast<int32_t>(EnumConfigGroup::Count); ++group) {
        manager.ParseGroupSync(static_cast<EnumConfigGroup>(group));
    }
}

std::filesystem::path DataFolder::PathOf(const std::string& name) const {
    const auto at = m_files.find(ToLower(name));
    return at == m_files.end() ? std::filesystem::path() : at->second;
}

ConfigContent DataFolder::LoadText(const std::string& fileName) {
    std::optional<std::string> content = ReadFile(PathOf(fileName));
    if (!content) {
        Debug::LogErrorFormat("file is not exist:{0}", fileName);
        return {};
    }
    // The digest has to be computed before the next line moves the content away.
    std::string md5 = Md5Text(*content);
    return {std::move(content), std::move(md5)};
}

void DataFolder::RegisterConfigs(ConfigManager& manager) {
    m_tables(manager);
}

void DataFolder::OnComplete() {
    ApplyMatchSettings();
}

}  // namespace hc
