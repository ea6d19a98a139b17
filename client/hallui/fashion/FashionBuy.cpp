/*
 * Fills the purchase popup from an offer and reports the chosen row. set_ConfigItem shows the name
 * and the icon and adds a row for each duration; a press on a row's button stores its index in
 * _select and calls _onBuySelectOne.
 */
#include "client/hallui/fashion/FashionBuy.h"

#include "client/account/FashionShopConfigItem.h"
#include "client/common/Texts.h"
#include "client/ui/Screens.h"
#include "client/ui/UIManager.h"
#include "stage/widgets/Grid.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Sprite.h"

namespace hc {

namespace {

std::string DurationOf(const FashionShopConfigItem& offer, uint32_t days) {
    using CommonFunction::GetConstString;
    // A duration of 0 days means for good, and this text needs no number.
    if (days == 0) return GetConstString("UI_FASHION_FORVER_DURING");
    return Format(GetConstString(offer.isMine() ? "UI_FASHION_RENEW_DAYS" : "UI_FASHION_BUY_DAY"), days);
}

}  // namespace

void FashionBuy::OnStarted() {
    AddClick(PartOf(object(), "PopupFrame/TitleBar/Close"), [this](SceneObject&) { OnClickClose(); });
}

void FashionBuy::set_ConfigItem(const FashionOffer& offer) {
    _configItem = offer;
    if (!offer) return;
    PartOf<Label>(object(), "itemName").set_text(offer->getName());
    ShowOfferIcon(PartOf<Sprite>(object(), "itemIcon"), *offer);
    // A row needs both a cost type and a duration, so the shorter list decides: three cost types
    // and two durations give two rows.
    const auto rows = static_cast<int32_t>(std::min(offer->_costType.size(), offer->getActualTimeDur().size()));
    for (int32_t index = 0; index < rows; ++index) AddRow(index);
}

void FashionBuy::AddRow(int32_t index) {
    Grid& grid = PartOf<Grid>(object(), "gridSelectTimes");
    SceneObject* const row = UIManager::Current()->CreateUI("FashionBuy_selectTime", &grid.object());
    if (!row) return;
    ShowOfferPrice(PartOf<Label>(*row, "Property/Num"), PartOf<Sprite>(*row, "Property/Icon"), *_configItem, index);
    const uint32_t days = _configItem->getActualDayDur()[static_cast<size_t>(index)];
    PartOf<Label>(*row, "day").set_text(DurationOf(*_configItem, days));
    // The index is captured by value, so each button keeps the number of its own row.
    AddClick(PartOf(*row, "buyBtn"), [this, index](SceneObject&) { OnClickSelectBuy(index); });
    grid.AddChild(*row);
}

void FashionBuy::OnClickSelectBuy(int32_t row) {
    // Set before the callback, which gets only the popup and can read the row from it.
    _select = row;
    if (_onBuySelectOne) _onBuySelectOne(this);
}

void FashionBuy::OnClickClose() {
    object().Destroy();
}

}  // namespace hc
