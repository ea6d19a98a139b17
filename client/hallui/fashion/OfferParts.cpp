/*
 * Fills widgets that the caller owns with an offer's icon or price, and keeps nothing between
 * calls.
 */
#include "client/hallui/fashion/OfferParts.h"

#include "client/account/FashionShopConfigItem.h"
#include "client/hallui/HallParts.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Sprite.h"

namespace hc {

void ShowOfferIcon(Sprite& icon, const FashionShopConfigItem& offer) {
    ShowSprite(icon, FashionShopConfigItem::getAtlas(), offer.getSpriteName());
}

void ShowOfferPrice(Label& amount, Sprite& currency, const FashionShopConfigItem& offer, int32_t index) {
    constexpr uint32_t kBoughtDiamonds = 1, kGold = 2;
    // getActuallyCost() sets the currency here, so it must run before the comparisons. With a type
    // other than 1 or 2 the old sprite stays.
    uint32_t type = 0;
    amount.set_text(std::to_string(offer.getActuallyCost(index, type)));
    if (type == kGold) currency.set_spriteName("com_property_gold2");
    if (type == kBoughtDiamonds) currency.set_spriteName("com_property_diamond2");
}

}  // namespace hc
