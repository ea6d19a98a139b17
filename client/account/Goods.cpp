/*
 * Merges the platform's records of an item with its row in the goods table. Init() stores the
 * record first, because the item's category decides how FillFromRow() and SetSubCategory() read
 * the row. The time left is kept apart from the record, so that it can be counted down between
 * updates.
 */
#include "client/account/Goods.h"

#include "base/Format.h"
#include "base/ParseNumber.h"
#include "client/common/Texts.h"
#include "client/halltables/GoodsConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "schema/msg/Enums.h"

namespace hc {

const GoodsAttrConfig* Goods::RowOf(uint32_t id) {
    return ConfigManager::GetConfig<GoodsConfig>()->GetgoodsAttrConfig(id);
}

void Goods::Init(const msg::GoodsProto& data) {
    proto = data;
    uuid = proto.uuid.value_or("");
    // A 0 leaves the member alone, so after an update the getters can differ from GetProto(),
    // which holds the record as received. The two flags below have no such "unchanged" value and
    // are set every time.
    if (proto.num != 0) num = proto.num;
    if (proto.level != 0) level = proto.level;
    if (proto.quality != msg::GoodsQuality::GQ_NONE) quality = proto.quality;
    if (proto.time_left != 0) _timeLeft = proto.time_left;
    if (proto.exp != 0) _exp = proto.exp;
    is_equip = proto.is_equip == 1;
    _isUsed = proto.is_used == 1;
    if (const GoodsAttrConfig* row = RowOf(proto.id)) FillFromRow(*row);
}

void Goods::FillFromRow(const GoodsAttrConfig& row) {
    suit_id = row.suit_id;
    icon = row.icon;
    useType = row.can_use;
    useLimit = row.min_use_level;
    canSell = row.can_sell == 1;
    name = row.name();
    purpose = row.purpose();
    const uint32_t part = SetSubCategory(row);
    // IsSuit() reads `suit_id`, which must therefore be set before this line. A suit piece whose
    // last part is 3 uses the text STR_SUIT_PART3.
    subName = IsSuit() ? CommonFunction::GetConstString(Format("STR_SUIT_PART{0}", part)) : "";
}

// Stores the row's sub-category, whose meaning depends on the item's category, and returns its id. For clothing, the
// row lists the ids of all body parts that the item covers, and this function returns the last of them.
uint32_t Goods::SetSubCategory(const GoodsAttrConfig& row) {
    using enum msg::GoodsCategory;
    const uint32_t number = ParseOr<uint32_t>(row.sub_category);
    switch (proto.category) {
        case GC_CONSUME:
        case GC_EQUIPMENT:
            subCategory = static_cast<msg::GoodsSubCategory>(number);
            return number;
        case GC_BADGE:
            badgeCategory = static_cast<msg::BadgeCG>(number);
            return number;
        case GC_FASHION:
            _fashionSubCategory = row.parts();
            return _fashionSubCategory.empty() ? 0 : _fashionSubCategory.back();
        default:
            return 0;
    }
}

bool Goods::IsInjectExp() const {
    return proto.category == msg::GoodsCategory::GC_CONSUME && subCategory == msg::GoodsSubCategory::GSC_3;
}

void Goods::decreaseTimeLeft() {
    // If the platform sends a new value meanwhile, keeps that value.
    uint32_t left = _timeLeft;
    // Stopping at 0 keeps the unsigned value from wrapping around to a huge time, and skipping
    // kForever keeps permanent items permanent. Since the unit is seconds, one call stands for one
    // second.
    if (left != 0 && left != kForever) _timeLeft.compare_exchange_strong(left, left - 1);
}

std::string Goods::GetFashionAtlas(uint32_t fashionid) {
    const GoodsAttrConfig* row = RowOf(fashionid);
    const std::vector<uint32_t> parts = row ? row->parts() : std::vector<uint32_t>();
    // An unknown id or an item without parts has size 0, so the first test succeeds and parts[0]
    // isn't read. Part 5 alone gives the first atlas, part 3 alone the second, and parts 3 and 4
    // together the first.
    const bool isInFirst = parts.size() != 1 || parts[0] == 1 || parts[0] == 2 || parts[0] == 5;
    return isInFirst ? "Atlas/icon/iconFashion" : "Atlas/icon/iconFashion_1";
}

}  // namespace hc
