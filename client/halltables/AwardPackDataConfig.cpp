#include "client/halltables/AwardPackDataConfig.h"

#include "client/halltables/TableCells.h"

namespace hc {

namespace {

// Three columns describe one award: its goods, their count and its probability. Reading the count adds the award to the
// pack. Reading the probability then changes the award that was just added.
struct PackRow : cfg::AwardPackConfig {
    uint32_t goods = 0;
    bool isAwardAdded = false;
};

void ReadGoods(PackRow& row, std::string_view cell) {
    ReadLenient(cell, row.goods);
    row.isAwardAdded = false;
}

// Reads a count such as "5", or a range such as "2-6".
void ReadCount(PackRow& row, std::string_view cell) {
    cfg::AwardConfig award{.award_id = row.goods, .award_prob = AwardPackDataConfig::kCertain};
    if (const auto ends = Split(cell, '-'); ends.size() > 1) {
        award.award_value = ParseStrict<uint32_t>(ends[0]);
        award.award_max_value = ParseStrict<uint32_t>(ends[1]);
    } else {
        ReadLenient(cell, award.award_value);
        award.award_max_value = award.award_value;
    }
    row.isAwardAdded = row.goods != 0;
    if (row.isAwardAdded) row.awards.push_back(award);
}

void ReadChance(PackRow& row, std::string_view cell) {
    if (row.isAwardAdded) row.awards.back().award_prob = ParseOr(cell, AwardPackDataConfig::kCertain);
}

}  // namespace

AwardPackDataConfig::AwardPackDataConfig() {
    RegisterFile("AwardPack", [this](std::string_view text) { Read(text); });
}

void AwardPackDataConfig::Read(std::string_view text) {
    if (!HasRows(text)) return;
    TableReader<PackRow>{{"id", &PackRow::id}}
        .Containing(text, "pack_type", &PackRow::pack_type)
        .Containing(text, "award_id", &ReadGoods)
        .Containing(text, "award_value", &ReadCount)
        .Containing(text, "award_prob", &ReadChance)
        .Read(text, [this](const PackRow& pack) { awardPackConfig.InsertOrAssign(pack.id, pack); });
}

const cfg::AwardPackConfig* AwardPackDataConfig::GetAwardPackByID(uint32_t award_id) const {
    CheckState();
    return OrError(awardPackConfig.Find(award_id), "没有找到award_id :{0}对应的数据, from 配置文件[AwardPack]",
                   award_id);
}

const std::vector<cfg::AwardConfig>* AwardPackDataConfig::GetAwardPackDatasByID(uint32_t award_id) const {
    CheckState();
    const auto* pack =
        OrError(awardPackConfig.Find(award_id), "没有找到award_id : {0}对应的数据, from 配置文件[AwardPack]", award_id);
    return MemberOf(pack, &cfg::AwardPackConfig::awards);
}

}  // namespace hc
