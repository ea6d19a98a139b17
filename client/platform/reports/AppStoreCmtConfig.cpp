/*
 * Loads the table "AppCmt" into rows by trigger type, and answers from them whether a moment
 * counts and which text goes with it. Read() first brings the file's text into the form that it
 * hands to TableReader.
 */
#include "client/platform/reports/AppStoreCmtConfig.h"

#include "base/Debug.h"
#include "matchcore/config/TableReader.h"

namespace hc {

AppStoreCmtConfig::AppStoreCmtConfig() {
    RegisterFile("AppCmt", [this](std::string_view text) { Read(text); });
}

void AppStoreCmtConfig::Read(std::string_view text) {
    using Row = AppStoreCmtData;
    static const TableReader<Row> kColumns = {
        {"id", &Row::id},
        {"triggerType", &Row::triggerType},
        {"triggerValue", ValidList(&Row::valueList, '&')},
        {"txtContent", &Row::content},
    };
    const std::string lines = ReplaceAll(text, "\r\n", "\n");
    if (lines.empty() || lines.front() == '\n') return Debug::LogErrorFormat("读取配置表{0}失败!", "AppCmt");
    // Unlike other tables, this one may have a column without a title, and ends at the first empty line.
    const size_t titlesEnd = std::min(lines.find('\n'), lines.size());
    std::string table;
    for (const std::string_view title : Split(std::string_view(lines).substr(0, titlesEnd), '\t'))
        table.append(title.empty() ? "-" : title).append("\t");
    // If there is no empty line, find() gives npos. The count is then still larger than the rest
    // of the text, so all rows are kept.
    table += ReplaceAll(lines.substr(titlesEnd, lines.find("\n\n") - titlesEnd), "\n", "\r\n");
    // A later row with the same trigger type replaces the earlier one.
    kColumns.Read(table, [this](Row& row) { m_rows.InsertOrAssign(row.triggerType, row); });
}

// A row with the values "3&5" matches 3 and 5, but not 4.
bool AppStoreCmtConfig::Condition(uint32_t type, uint32_t value) const {
    const AppStoreCmtData* const row = m_rows.Find(type);
    return row && std::ranges::count(row->valueList, value) > 0;
}

std::optional<std::string> AppStoreCmtConfig::GetTxtContent(uint32_t type) const {
    const AppStoreCmtData* const row = m_rows.Find(type);
    return row ? std::optional(row->content) : std::nullopt;
}

}  // namespace hc
