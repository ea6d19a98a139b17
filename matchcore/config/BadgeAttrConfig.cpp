/*
 * Loads the table BadgeAttr and answers which attributes a badge adds at a level. ReadLevel turns
 * each numbered level column into an entry of the badge's levelAddAttr. A caller first gets the
 * badge from GetBaseConfig and then asks it for a level with GetAddAttrs; both can return nullptr.
 */
#include "matchcore/config/BadgeAttrConfig.h"

#include "base/Debug.h"
#include "matchcore/config/TableReader.h"

namespace hc {

namespace {

constexpr int kLevels = 5;

// Reads what a level adds to attributes: "1:50&3:20" adds 50 to attribute 1, and 20 to attribute 3.
void ReadLevel(BadgeAttrBaseConfig& badge, int level, std::string_view cell) {
    // An empty cell creates no entry, so GetAddAttrs later reports that level as missing.
    if (cell.empty()) return;
    for (const std::string_view piece : Split(cell, '&')) {
        std::string_view attr, value;
        if (SplitPair(piece, ':', attr, value)) {
            // The level's entry is created only once a piece has split correctly. A piece without
            // a colon is logged, and the remaining pieces are still read.
            auto& attrs = badge.levelAddAttr.GetOrAdd(static_cast<uint32_t>(level));
            attrs.InsertUnique(ParseStrict<uint32_t>(attr), ParseStrict<uint32_t>(value));
        } else {
            Debug::LogErrorFormat("BadgeAttr配置错误：{0}---->{1}", Format("level_{0}", level), cell);
        }
    }
}

}  // namespace

BadgeAttrConfig::BadgeAttrConfig() {
    RegisterFile("BadgeAttr", [this](std::string_view text) { Read(text); });
}

void BadgeAttrConfig::Read(std::string_view text) {
    static const TableReader<BadgeAttrBaseConfig> kColumns =
        TableReader<BadgeAttrBaseConfig>{
            {"id", &BadgeAttrBaseConfig::id},
            {"name", &BadgeAttrBaseConfig::name},
            {"weight", &BadgeAttrBaseConfig::weight},
            {"icon", &BadgeAttrBaseConfig::icon},
        }
            .Numbered("level_", kLevels, ReadLevel);
    if (!HasRows(text)) return;
    kColumns.Read(text, [this](BadgeAttrBaseConfig& badge) { allConfig.InsertUnique(badge.id, badge); });
}

const BadgeAttrBaseConfig* BadgeAttrConfig::GetBaseConfig(uint32_t badgeId) const {
    CheckState();
    const BadgeAttrBaseConfig* badge = allConfig.Find(badgeId);
    if (!badge) Debug::LogErrorFormat("没有找到id: {0}对应的数据, from 配置文件[BadgeAttr]", badgeId);
    return badge;
}

// Levels start at 1, so level 0 also gives nullptr.
const BadgeAttrBaseConfig::Attrs* BadgeAttrBaseConfig::GetAddAttrs(uint32_t level) const {
    const Attrs* attrs = levelAddAttr.Find(level);
    if (!attrs) Debug::LogErrorFormat("BadgeAttr中id为：{0} 没有这个等级（{1}）,请检查配置或者代码", id, level);
    return attrs;
}

}  // namespace hc
