/*
 * Loads the HeadIcon table into a map by ID and returns copies of the icons that IsShow() allows
 * for the current server and login channel.
 */
#include "client/halltables/HeadIconConfig.h"

#include "base/Debug.h"
#include "client/common/ClientStatus.h"
#include "matchcore/config/CoreConst.h"
#include "matchcore/config/TableReader.h"

namespace hc {

bool HeadIconData::IsShow() const {
    // On an appraisal server an icon needs OpenAppraisal 1, and it must still pass the channel
    // test below.
    if (OpenAppraisal != 1 && CoreConst::IsAppraisalServer) return false;
    return ShowCondition == 0 || int64_t{ShowCondition} == ClientStatus::Instance().channel_id;
}

HeadIconConfig::HeadIconConfig() {
    RegisterFile("HeadIcon", [this](std::string_view text) { Read(text); });
}

void HeadIconConfig::Read(std::string_view text) {
    using Row = HeadIconData;
    static const TableReader<Row> kColumns = {
        {"ID", &Row::ID},
        {"Weight", &Row::Weight},
        {"GoodsID", &Row::GoodsID},
        {"Type", &Row::Type},
        {"ShowCondition", &Row::ShowCondition},
        {"OpenAppraisal", &Row::OpenAppraisal},
    };
    HeadIconDatas.Clear();
    kColumns.Read(text, [this](const Row& row) { HeadIconDatas.InsertOrAssign(row.ID, row); });
}

std::optional<std::vector<HeadIconData>> HeadIconConfig::GetHeadIconConfig() const {
    // An empty table gives nullopt, but a table whose icons are all hidden gives an empty vector,
    // so callers have to treat the two cases separately.
    if (HeadIconDatas.empty()) {
        Debug::LogError("【配置问题】没有找到对应的数据, 配置文件[HeadIcon]");
        return std::nullopt;
    }
    std::vector<HeadIconData> shown;
    for (const auto& [id, icon] : HeadIconDatas) {
        if (icon.IsShow()) shown.push_back(icon);
    }
    return shown;
}

}  // namespace hc
