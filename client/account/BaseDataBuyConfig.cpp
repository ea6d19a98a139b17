/*
 * Reads the table BuyGold into a list of rows, and finds the row for a purchase. Rows are kept in
 * the order of the file, and GetBuyGoldMaxTimes relies on this order. The lookups call CheckState
 * before they touch the lists.
 */
#include "client/account/BaseDataBuyConfig.h"

#include "base/Find.h"
#include "client/account/MainPlayer.h"
#include "client/halltables/TableCells.h"

namespace hc {

BaseDataBuyConfig::BaseDataBuyConfig() {
    RegisterFile("BuyGold", [this](std::string_view text) { Read(text); });
}

void BaseDataBuyConfig::Read(std::string_view text) {
    using Row = BuyData;
    static const TableReader<Row> kColumns = {
        {"times", &Row::times},         {"diamond_need", &Row::diamond_need}, {"value_get", &Row::value},
        {"level_min", &Row::level_min}, {"level_max", &Row::level_max},
    };
    if (HasRows(text)) kColumns.Read(text, [this](const Row& row) { BuyGoldDatas.push_back(row); });
}

const BuyData* BaseDataBuyConfig::GetBuyGoldDataByTimes(uint32_t times) const {
    CheckState();
    const uint32_t level = MainPlayer::Instance().Level();
    const auto fits = [=](const BuyData& row) {
        // One purchase number can have several rows for different levels, and both limits are
        // included. With rows for levels 1 to 10 and 11 to 20, a player at level 10 gets the
        // first.
        return row.times == times && row.level_min <= level && level <= row.level_max;
    };
    return OrError(FindIf(BuyGoldDatas, fits), "没有找到times : {0}对应的数据, from 配置文件[BuyGold]", times);
}

const BuyData* BaseDataBuyConfig::GetBuyHpDataByTimes(uint32_t times) const {
    CheckState();
    return OrError(FindBy(BuyHpDatas, &BuyData::times, times), "没有找到times：{0}对应的数据, from 配置文件[BuyHp]",
                   times);
}

uint32_t BaseDataBuyConfig::GetBuyGoldMaxTimes() const {
    CheckState();
    if (BuyGoldDatas.empty()) m_noGoldRows.Complain("The table BuyGold has no rows.");
    // This is the highest number only if the file lists the rows by ascending `times`.
    return BuyGoldDatas.empty() ? 0 : BuyGoldDatas.back().times;
}

uint32_t BaseDataBuyConfig::GetBuyHpMaxTimes() const {
    CheckState();
    if (BuyHpDatas.empty()) m_noHpRows.Complain("The table BuyHp has no rows.");
    return BuyHpDatas.empty() ? 0 : BuyHpDatas.back().times;
}

}  // namespace hc
