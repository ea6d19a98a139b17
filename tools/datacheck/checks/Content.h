// The game's content while it is checked: the tables as a match reads them, their files as authors write them, and the
// report with the problems. The game's own ConfigManager loads the tables, so the report also has every error that the
// game would log.
#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "base/Debug.h"
#include "headless/DataFolder.h"
#include "matchcore/config/TableCursor.h"
#include "tools/datacheck/checks/Report.h"
#include "tools/datacheck/checks/SourceTable.h"

namespace hc::datacheck {

// A file of a table, after it was read.
struct LoadedFile {
    EnumConfigGroup group{};
    std::string name;  // with its extension, unless the file is missing
    size_t rows = 0;
    double milliseconds = 0;
};

class Content : private DataFolder, private ILogger, private TableCursor::IObserver {
public:
    explicit Content(const std::filesystem::path& folder);
    ~Content() override;

    // Reads every registered table and reports what is missing, badly written or logged as an error.
    std::vector<LoadedFile> Load();

    // ---- for the checks, after Load()
    template <class T>
    static const T& Table() {
        return *ConfigManager::GetConfig<T>();
    }
    const SourceTable& Source(const std::string& table);
    // Returns the first line of an XML file that contains this text, or the whole file if none does.
    SourceLocation LineWith(const std::string& table, std::string_view text) const;
    SourceLocation WholeFile(const std::string& table) const { return {FileName(table), 0, {}}; }
    // Returns whether a text is an IM::Number, and reports the errors that a match would log about it. For cells that
    // aren't parsed before a match begins.
    static bool IsDecimal(const SourceLocation& place, std::string_view text);

    Report report;

private:
    size_t CountRows(const std::string& table);
    std::string FileName(const std::string& table) const;
    void CheckForm(const std::string& table);
    ConfigContent LoadText(const std::string& table) override;

    bool enabled() const override { return true; }
    void Log(std::string_view) override {}
    void LogWarning(std::string_view) override {}
    void LogError(std::string_view message) override;

    void OnColumns(const std::vector<std::string_view>& known, const std::vector<std::string_view>& header) override;
    void OnIgnored(std::string_view cell) override;
    SourceLocation CurrentPlace() const;

    std::set<std::string> m_checked;
    std::map<std::string, std::unique_ptr<SourceTable>> m_sources;
};

}  // namespace hc::datacheck
