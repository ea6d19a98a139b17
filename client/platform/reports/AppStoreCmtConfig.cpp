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
    if (text.empty() || text.starts_with("\r\n")) return Debug::LogErrorFormat("读取配置表{0}失败!", "AppCmt");
    // An empty line ends this table.
    kColumns.Read(text.substr(0, text.find("\r\n\r\n")), [this](Row& row) { m_rows.InsertLast(row.triggerType, row); });
}

bool AppStoreCmtConfig::Condition(uint32_t type, uint32_t value) const {
    const AppStoreCmtData* const row = m_rows.Find(type);
    return row && std::ranges::count(row->valueList, value) > 0;
}

std::optional<std::string> AppStoreCmtConfig::GetTxtContent(uint32_t type) const {
    const AppStoreCmtData* const row = m_rows.Find(type);
    return row ? std::optional(row->content) : std::nullopt;
}

}  // namespace hc
