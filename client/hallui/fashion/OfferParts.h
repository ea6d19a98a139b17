// How the cells of the clothing shop show an offer.
#pragma once

#include <cstdint>
#include <memory>

namespace hc {

class FashionShopConfigItem;
class Label;
class Sprite;

using FashionOffer = std::shared_ptr<FashionShopConfigItem>;

void ShowOfferIcon(Sprite& icon, const FashionShopConfigItem& offer);
// Of the duration at that place. For a currency without a sprite of its own, the template's stays.
void ShowOfferPrice(Label& amount, Sprite& currency, const FashionShopConfigItem& offer, int32_t index);

}  // namespace hc
