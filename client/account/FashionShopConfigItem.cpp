/*
 * Describes one offer by joining two sources on its clothing id: the goods table for fixed facts
 * such as name and icon, and the logged-in player's goods for ownership and time left. The state
 * checks look the piece up again through getGood() whenever they are called, so their answers
 * follow a purchase or a countdown. Durations and price then depend on those checks.
 */
#include "client/account/FashionShopConfigItem.h"

#include "base/Debug.h"
#include "base/Format.h"
#include "client/account/Goods.h"
#include "client/account/MainPlayer.h"
#include "client/common/Texts.h"
#include "client/halltables/GoodsConfig.h"
#include "client/halltables/TableCells.h"
#include "matchcore/config/ConfigManager.h"
#include "schema/msg/Enums.h"

namespace hc {

namespace {

std::vector<Goods*> HeldPieces(uint32_t fashionId) {
    return MainPlayer::Instance().GetGoodsList(msg::GoodsCategory::GC_FASHION, fashionId);
}

}  // namespace

uint32_t FashionShopConfigItem::getGender(uint32_t fashionId) {
    return ValueOr(OrError(Goods::RowOf(fashionId), "cannot find  the gender by fashionId:{0}", fashionId),
                   &GoodsAttrConfig::gender);
}

uint32_t FashionShopConfigItem::getSomatotype(uint32_t fashionId) {
    return ValueOr(OrError(Goods::RowOf(fashionId), "cannot find the somatotype by fashionId:{0}", fashionId),
                   &GoodsAttrConfig::somatotype);
}

std::vector<uint32_t> FashionShopConfigItem::getFashionType(uint32_t fashionId) {
    const GoodsAttrConfig* row = OrError(Goods::RowOf(fashionId), "GetgoodsAttrConfig == null :  {0}", fashionId);
    return row ? row->parts() : std::vector<uint32_t>();
}

std::string FashionShopConfigItem::getSpriteName() const {
    return ValueOr(Goods::RowOf(_fashionID), &GoodsAttrConfig::icon);
}

std::string FashionShopConfigItem::getName() const {
    const GoodsAttrConfig* row = Goods::RowOf(_fashionID);
    return row ? row->name() : "";
}

Goods* FashionShopConfigItem::getGood() const {
    return MainPlayer::Instance().GetFashionByID(_fashionID);
}

bool FashionShopConfigItem::isDressOn() const {
    const Goods* piece = getGood();
    return piece && piece->IsEquip();
}

// Owning a piece isn't enough: an expired one still satisfies isMine(), but has 0 seconds left. A
// permanent piece passes, because kForever isn't 0.
bool FashionShopConfigItem::isInDate() const {
    const Goods* piece = getGood();
    return piece && piece->getTimeLeft() != 0;
}

bool FashionShopConfigItem::isForver() const {
    const Goods* piece = getGood();
    return piece && piece->getTimeLeft() == Goods::kForever;
}

bool FashionShopConfigItem::isUsed() const {
    const Goods* piece = getGood();
    return piece && piece->isUsed();
}

std::string FashionShopConfigItem::getTimeLeftStr() const {
    using CommonFunction::GetConstString;
    const std::vector<Goods*> pieces = HeldPieces(_fashionID);
    // Both no piece and several pieces are logged. With several, the first one decides the text.
    if (pieces.size() != 1) Debug::LogError("goods Count should be one!!");
    if (pieces.empty()) return "0";
    const uint32_t left = pieces[0]->getTimeLeft();
    if (left == Goods::kForever) return GetConstString("UI_FASHION_FOREVER");

    // For example, 93784 seconds give 1 day, 2 hours and 3 minutes, and the text shows only days
    // and hours. Less than a minute shows as 0 minutes.
    const uint32_t minutes = left / 60 % 60, hours = left / 3600 % 24, days = left / 86400;
    if (days != 0)
        return Format(GetConstString(hours != 0 ? "UI_FASHION_LEFT_TIME" : "UI_FASHION_LEFT_DAY"), days, hours);
    if (hours != 0) return Format(GetConstString("UI_FASHION_LEFT_TIME_HOUR"), hours, minutes);
    return Format(GetConstString("UI_FASHION_LEFT_TIME_MIN"), minutes);
}

std::vector<uint32_t> FashionShopConfigItem::getActualDayDur() const {
    std::vector<uint32_t> days = getActualTimeDur();
    // Minutes become whole days, rounded down: 10080 gives 7, and 0 (forever) stays 0. The list is
    // a copy, so the offer keeps its minutes.
    for (uint32_t& duration : days) duration /= 24 * 60;
    return days;
}

uint32_t FashionShopConfigItem::getActuallyCost(int32_t index, uint32_t& type) const {
    // A negative index turns into a huge place, which the range check below rejects.
    const auto place = static_cast<size_t>(index);
    // The currency list depends on ownership, the price list on whether the piece is still in
    // date. An expired piece therefore takes its currency from the renewal list and its price from
    // the purchase lists.
    const std::vector<uint32_t>& types = isMine() ? _renewCostType : _costType;
    const bool renews = isInDate();
    type = 0;
    if (place >= types.size() || (renews && place >= _renewCostNum.size())) {
        m_badIndex.Complain(Format("The offer of {0} has no price at place {1}.", _fashionID, index));
        return 0;
    }
    type = types[place];
    if (renews) return _renewCostNum[place];
    const std::vector<uint32_t>& prices = _isDiscount == 1 ? _discountCost : _costNum;
    return place < prices.size() ? prices[place] : 0;
}

}  // namespace hc
