/*
 * Loads three tables into three maps: VIP levels, purchase offers and the texts of privileges. A
 * level stores only the ids of its privileges and of its weekly award pack; GetExclusive and
 * GetWeeklyAward resolve these ids when they are called, so the tables don't depend on each other
 * while they load.
 */
#include "client/halltables/VipPrivilegeConfig.h"

#include <algorithm>

#include "base/Debug.h"
#include "client/halltables/AwardPackDataConfig.h"
#include "client/halltables/TableCells.h"
#include "matchcore/config/ConfigManager.h"

namespace hc {

namespace {

// The level serves as the map key and is dropped when the row is stored as VipData.
struct LevelRow : VipData {
    uint32_t level = 0;
};

// Adds the ids of one cell to the level's list and skips parts that aren't numbers. The list is
// shared by all unlock cells of the row, so duplicates are found across cells too: "3&5&3" adds 3
// and 5 and logs one error.
void ReadUnlocks(LevelRow& row, std::string_view cell) {
    for (const std::string_view part : Split(cell, '&')) {
        const auto id = ParseNumber<uint32_t>(part);
        if (!id) continue;
        if (std::ranges::count(row.vipExclusives, *id) == 0) {
            row.vipExclusives.push_back(*id);
        } else {
            Debug::LogErrorFormat("特权配置在等级 {0} 存在重复的专属ID：{1}", row.level, *id);
        }
    }
}

}  // namespace

VipPrivilegeConfig::VipPrivilegeConfig() {
    RegisterFile("VipPrivilege", [this](std::string_view text) { ReadLevels(text); });
    RegisterFile("Recharge", [this](std::string_view text) { ReadRecharges(text); });
    RegisterFile("VipExclusive", [this](std::string_view text) { ReadExclusives(text); });
}

void VipPrivilegeConfig::ReadLevels(std::string_view text) {
    using Row = LevelRow;
    // Not static, unlike the reader in ReadRecharges, because Containing extends it according to
    // the text at hand.
    TableReader<Row> columns = {
        {"level", &Row::level},
        {"consume", &Row::consume},
        {"mail_id", &Row::mail_id},
        {"gift", &Row::gift},
        {"ori_gift_price", &Row::ori_gift_price},
        {"gift_price", &Row::gift_price},
        {"append_sign", &Row::append_sign},
        {"weeklyAward", &Row::weeklyAward},
    };
    Vipdatas.Clear();
    columns.Containing(text, "unlock", &ReadUnlocks).Read(text, [this](const Row& row) {
        maxVip = std::max(maxVip, row.level);
        // If a level occurs twice, the last row wins. For offers and privileges, the first one
        // does.
        Vipdatas.InsertOrAssign(row.level, row);
    });
}

void VipPrivilegeConfig::ReadRecharges(std::string_view text) {
    using Row = Recharge;
    static const TableReader<Row> kColumns = {
        {"id", &Row::id},
        {"name", &Row::name},
        {"recharge", &Row::recharge},
        {"diamond", &Row::diamond},
        {"ext_diamond", &Row::ext_diamond},
        {"first_intro", &Row::first_intro},
        {"intro", &Row::intro},
        {"recommend", &Row::recommend},
        {"icon", &Row::icon},
        {"des", LocalisedText(&Row::des)},
        {"r_life", &Row::r_life},
        {"ios_pid", &Row::ios_pid},
        {"iap_pid", &Row::iap_pid},
        {"apple_pid", &Row::apple_pid},
        {"google_pid", &Row::google_pid},
    };
    recharges.Clear();
    kColumns.Read(text, [this](const Row& offer) { recharges.InsertIfAbsent(offer.id, offer); });
}

void VipPrivilegeConfig::ReadExclusives(std::string_view text) {
    vipExclusives.Clear();
    TableReader<VipExclusive>{{"priv_id", &VipExclusive::priv_id}}
        .Containing(text, "desc", &VipExclusive::desc)
        .Containing(text, "icon", &VipExclusive::icon)
        .Read(text, [this](const VipExclusive& row) { vipExclusives.InsertIfAbsent(row.priv_id, row); });
}

// Walks the levels in map order and stops at the first one that costs more than exp, so consume
// must rise from level to level. With thresholds 0, 100 and 500 for levels 0, 1 and 2, both 100
// and 499 give level 1. The result is 0 if even the first threshold is too high.
uint32_t VipPrivilegeConfig::GetVipLevel(uint32_t exp) const {
    CheckState();
    uint32_t reached = 0;
    for (const auto& [level, data] : Vipdatas) {
        if (data.consume > exp) break;
        reached = level;
    }
    return reached;
}

const VipData* VipPrivilegeConfig::GetVipData(uint32_t level) const {
    CheckState();
    return Vipdatas.Find(level);
}

uint32_t VipPrivilegeConfig::GetAppendSignTimes(uint32_t level) const {
    return ValueOr(GetVipData(level), &VipData::append_sign);
}

std::optional<std::vector<VipExclusive>> VipPrivilegeConfig::GetExclusive(uint32_t level) const {
    const VipData* data = Vipdatas.Find(level);
    if (!data) return std::nullopt;
    std::vector<VipExclusive> privileges;
    for (const uint32_t id : data->vipExclusives) {
        // An id without a row is left out, so the result can be shorter than the level's list, or
        // empty. Only an unknown level gives nullopt.
        if (const VipExclusive* privilege = vipExclusives.Find(id)) privileges.push_back(*privilege);
    }
    return privileges;
}

const cfg::AwardPackConfig* VipPrivilegeConfig::GetWeeklyAward(uint32_t level) const {
    const VipData* data = Vipdatas.Find(level);
    return data ? ConfigManager::GetConfig<AwardPackDataConfig>()->GetAwardPackByID(data->weeklyAward) : nullptr;
}

}  // namespace hc
