// Helpers that show an offer of the clothing shop in a widget.
#pragma once

#include <cstdint>
#include <memory>

namespace hc {

class FashionShopConfigItem;
class Label;
class Sprite;

using FashionOffer = std::shared_ptr<FashionShopConfigItem>;

void ShowOfferIcon(Sprite& icon, const FashionShopConfigItem& offer);
// Shows the offer's price for the duration at `index`. Changes the sprite `currency` only for gold and diamonds.
void ShowOfferPrice(Label& amount, Sprite& currency, const FashionShopConfigItem& offer, int32_t index);

}  // namespace hc
