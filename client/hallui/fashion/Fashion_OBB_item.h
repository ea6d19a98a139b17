// A row of the basket in which several pieces of clothing are bought at once. It has a check box and a drop-down list
// of durations. An entry of the list reports the player's choice to the list, which reports it to the row.
#pragma once

#include <functional>

#include "client/hallui/fashion/OfferParts.h"
#include "stage/objects/Component.h"

namespace hc {

class Fashion_OBB_item_selectTime_subItem : public Component {
public:
    std::function<void(Fashion_OBB_item_selectTime_subItem*)> _onSelectDelegate;
    int32_t Index = -1;

    uint32_t Days() const { return _days; }  // 0: for ever
    void set_Days(uint32_t days);

protected:
    void OnStarted() override;

private:
    uint32_t _days = 0;
};

class Fashion_OBB_item_selectTime : public Component {
public:
    using onDropDownDelegate = std::function<void(uint32_t fashionId)>;

    std::function<void(Fashion_OBB_item_selectTime*)> _selectTimeChangeDelegate;
    onDropDownDelegate _onDropDownDelegate;  // called when a click on the drop-down opens or closes the list

    int32_t selectIndex() const { return _selectIndex; }
    // Adds an entry for each duration of the offer. Entries of an earlier offer stay.
    void set_ConfigItem(const FashionOffer& offer);
    void ShowFirstDuration();
    void updateDropDownClick(bool isOpen);
    void OnDropDownClick();

protected:
    void OnCreated() override;

private:
    void OnSelect(const Fashion_OBB_item_selectTime_subItem& entry);

    FashionOffer _configItem;
    Ref<Label> _timeDisplayLabel;
    Ref<SceneObject> _selectTimeGrid;
    int32_t _selectIndex = -1;
};

class Fashion_OBB_item : public Component {
public:
    std::function<void(Fashion_OBB_item*)> _onItemChangeDelegate;
    Fashion_OBB_item_selectTime::onDropDownDelegate _onDropDownDelegate;  // call updateDropDown() after setting it
    int32_t _selectIndex = -1;  // index of the chosen duration; unticking the check box sets it to -1
    bool _isSelect = true;
    bool _displayMultiple = false;

    const FashionOffer& ConfigItem() const { return _configItem; }
    void set_ConfigItem(const FashionOffer& offer);
    void OnSelectDayChange(int32_t index);
    void OnCheckBoxClick();
    void OnClickDropDown() { _displayMultiple = !_displayMultiple; }
    void closeDropDown() { _selectTimeScript->updateDropDownClick(false); }
    void updateDropDown() { _selectTimeScript->_onDropDownDelegate = _onDropDownDelegate; }

protected:
    void OnCreated() override;

private:
    void selectTimeChangeDelegate(const Fashion_OBB_item_selectTime& dropDown);

    FashionOffer _configItem;
    Ref<Fashion_OBB_item_selectTime> _selectTimeScript;
};

}  // namespace hc
