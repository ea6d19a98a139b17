// The popup in which one piece of clothing is bought or renewed, with a row for each duration. It only reports which
// row the player has pressed; the screen that opened it sends the order.
#pragma once

#include <functional>

#include "client/hallui/fashion/OfferParts.h"
#include "stage/objects/Component.h"

namespace hc {

class FashionBuy : public Component {
public:
    std::function<void(FashionBuy*)> _onBuySelectOne;
    int32_t _select = -1;

    const FashionOffer& ConfigItem() const { return _configItem; }
    void set_ConfigItem(const FashionOffer& offer);
    void OnClickSelectBuy(int32_t row);
    void OnClickClose();

protected:
    void OnStarted() override;

private:
    void AddRow(int32_t index);

    FashionOffer _configItem;
};

}  // namespace hc
