/*
 * Runs a basket row with a check box and a drop-down list of durations. A click on an entry goes
 * from the entry to the list, which shows the text, closes and stores the index, and then to the
 * row, which updates the price and tells its owner through _onItemChangeDelegate. The same index
 * stands for a duration and its price throughout, and -1 stands for no choice.
 */
#include "client/hallui/fashion/Fashion_OBB_item.h"

#include "client/account/FashionShopConfigItem.h"
#include "client/common/Texts.h"
#include "client/hallui/HallParts.h"
#include "client/resources/ResourceLoadManager.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Sprite.h"

namespace hc {

namespace {

using Entry = Fashion_OBB_item_selectTime_subItem;
using DropDown = Fashion_OBB_item_selectTime;

std::string TextOf(uint32_t days) {
    // Zero days means for good. The number is passed to both texts, though only a limited duration
    // has a use for it.
    return Format(CommonFunction::GetConstString(days == 0 ? "UI_FASHION_FOREVER" : "UI_FASHION_LEFT_DAY"), days);
}

const SceneObject* TemplateOf(std::string_view path) {
    return ResourceLoadManager::Instance().LoadPrefab(path, true, ResourceTag::etPlayerBody);
}

}  // namespace

// ---- an entry of the drop-down list

void Entry::set_Days(uint32_t days) {
    _days = days;
    PartOf<Label>(object(), "Label").set_text(TextOf(days));
}

void Entry::OnStarted() {
    AddClick(object(), [this](SceneObject&) {
        if (_onSelectDelegate) _onSelectDelegate(this);
    });
}

// ---- the drop-down list

void DropDown::OnCreated() {
    _timeDisplayLabel = PartOf<Label>(object(), "timeDisplay/timeDisplayLabel");
    // The grid is looked up below the label, not below the list's own object.
    _selectTimeGrid = PartOf(_timeDisplayLabel->object(), "selectTimeGrid");
    // The list starts closed, whatever the template says.
    updateDropDownClick(false);
    AddClick(object(), [this](SceneObject&) { OnDropDownClick(); });
}

void DropDown::set_ConfigItem(const FashionOffer& offer) {
    _configItem = offer;
    if (!offer) return;
    ShowFirstDuration();
    int32_t index = 0;
    for (const uint32_t days : offer->getActualDayDur()) {
        auto& entry = CopyBelow<Entry>(TemplateOf("Prefab/GUI/Fashion_OBB_item_selectTime_subItem"), *_selectTimeGrid);
        entry.set_Days(days);
        // Entries are numbered from 0 in the order of the durations. The row later uses this
        // number to find the price.
        entry.Index = index++;
        entry._onSelectDelegate = [this](const Entry* chosen) { OnSelect(*chosen); };
    }
}

void DropDown::ShowFirstDuration() {
    const std::vector<uint32_t> days = _configItem->getActualDayDur();
    // An offer without durations leaves the label as it was.
    if (!days.empty()) _timeDisplayLabel->set_text(TextOf(days.front()));
}

void DropDown::updateDropDownClick(bool isOpen) {
    _selectTimeGrid->SetActive(isOpen);
}

// Opens a closed list and closes an open one. The delegate is called in both cases, but only once
// an offer is set, since it receives the id of that offer.
void DropDown::OnDropDownClick() {
    updateDropDownClick(!_selectTimeGrid->activeSelf());
    if (_onDropDownDelegate && _configItem) _onDropDownDelegate(_configItem->_fashionID);
}

void DropDown::OnSelect(const Entry& entry) {
    _timeDisplayLabel->set_text(TextOf(entry.Days()));
    updateDropDownClick(false);
    // Must be set before the delegate runs, because the row reads it back through selectIndex().
    _selectIndex = entry.Index;
    if (_selectTimeChangeDelegate) _selectTimeChangeDelegate(this);
}

// ---- the row of the basket

void Fashion_OBB_item::OnCreated() {
    AddClick(PartOf(object(), "checkBox"), [this](SceneObject&) { OnCheckBoxClick(); });
    // The list is created here because set_ConfigItem uses it without a check, so OnCreated must
    // run first.
    _selectTimeScript = CopyBelow<DropDown>(TemplateOf("Prefab/GUI/Fashion_OBB_item_selectTime"),
                                            PartOf(object(), "qixian/timeSelectFather"));
    _selectTimeScript->_selectTimeChangeDelegate = [this](const DropDown* list) { selectTimeChangeDelegate(*list); };
    updateDropDown();
}

void Fashion_OBB_item::set_ConfigItem(const FashionOffer& offer) {
    constexpr int kIconSize = 80;
    _configItem = offer;
    if (!offer) return;
    Sprite& icon = PartOf<Sprite>(object(), "icon");
    ShowOfferIcon(icon, *offer);
    // The size is set after the icon is shown, so that it overrides any size from ShowOfferIcon.
    icon.set_width(kIconSize);
    icon.set_height(kIconSize);
    PartOf<Label>(object(), "name").set_text(offer->getName());
    _selectTimeScript->set_ConfigItem(offer);
    // Selects the duration that the list has just shown as its first.
    OnSelectDayChange(0);
}

void Fashion_OBB_item::OnSelectDayChange(int32_t index) {
    _selectIndex = index;
    // With -1 the index is stored, but the last price stays on display.
    if (index < 0 || !_configItem) return;
    ShowOfferPrice(PartOf<Label>(object(), "cost/costNum"), PartOf<Sprite>(object(), "cost/costType"), *_configItem,
                   index);
}

// Ticking selects index 0 and unticking selects -1. The delegate comes last, so the owner sees the
// new state of both _isSelect and _selectIndex.
void Fashion_OBB_item::OnCheckBoxClick() {
    _isSelect = !_isSelect;
    OnSelectDayChange(_isSelect ? 0 : -1);
    // Ticking the box selects the first duration again, so the drop-down list must show it.
    if (_isSelect && _configItem) _selectTimeScript->ShowFirstDuration();
    PartOf(object(), "checkBox/select").SetActive(_isSelect);
    if (_onItemChangeDelegate) _onItemChangeDelegate(this);
}

void Fashion_OBB_item::selectTimeChangeDelegate(const DropDown& dropDown) {
    OnSelectDayChange(dropDown.selectIndex());
    if (_onItemChangeDelegate) _onItemChangeDelegate(this);
}

}  // namespace hc
