/*
 * Registers the hall's components and a few plain classes under the names by which templates and
 * scripts refer to them. DescribeHallUI calls one function for each group of widgets, and each
 * function chains the members, properties and functions that it exposes. Besides whole classes,
 * some small functions are added for scripts that hold only a SceneObject: they look up the
 * component themselves and do nothing if the object lacks it.
 */
#include "client/hallui/DescribeHallUI.h"

#include "client/account/FashionShopConfigItem.h"
#include "client/halltables/LotteryConfig.h"
#include "client/hallui/fashion/FDItemMgr.h"
#include "client/hallui/fashion/FashionBuy.h"
#include "client/hallui/fashion/Fashion_OBB_item.h"
#include "client/hallui/lists/LoopScrollView_Wq.h"
#include "client/hallui/lists/ScrollViewAsyncLoadItem.h"
#include "client/hallui/lists/ScrollViewIncLoad.h"
#include "client/hallui/login/DescribeLoginScreens.h"
#include "client/hallui/ranked/QualifyingResultManager.h"
#include "client/hallui/ranked/StarEffect.h"
#include "client/hallui/ranked/UIQualifyingNewerNewReason.h"
#include "client/hallui/ranked/UIQualifyingResultPanel.h"
#include "client/hallui/ranked/UIScreamScorePanel.h"
#include "client/hallui/ranked/UIScreamScoreResultPanel.h"
#include "client/hallui/widgets/DraggedItems.h"
#include "client/hallui/widgets/GoodsLotteryPopupEffect.h"
#include "client/hallui/widgets/RadarItem.h"
#include "client/hallui/widgets/SlotMachine.h"
#include "client/hallui/widgets/SmallWidgets.h"
#include "stage/objects/Describe.h"

namespace hc {

namespace {

// Most classes here are registered by name alone, which exposes no members through this function.
// A member that a template or script needs must be added to the chain of its class.
void DescribeRanked() {
    DescribeComponent<QualifyingResultManager>("QualifyingResultManager");
    DescribeComponent<UIQualifyingResultPanel>("UIQualifyingResultPanel");
    DescribeComponent<UIQualifyingNewerNewReason>("UIQualifyingNewerNewReason");
    DescribeComponent<StarEffect>("StarEffect");
    DescribeComponent<UIScreamScorePanel>("UIScreamScorePanel")
        .HC_MEMBERS(UIScreamScorePanel, UseType)
        .HC_FUNCTIONS(UIScreamScorePanel, Refresh);
    DescribeComponent<UIScreamScoreProgessBar>("UIScreamScoreProgessBar");
    DescribeComponent<UIScreamScoreResultPanel>("UIScreamScoreResultPanel")
        .HC_FUNCTIONS(UIScreamScoreResultPanel, SkipAnimationShow);
    DescribeComponent<ScreamScoreAchiveItem>("ScreamScoreAchiveItem");
    // This function belongs to a namespace instead of a class, so scripts call it without an
    // instance and pass the screen's object as the first argument.
    ClassInfo::DescribeNamespace("LuaHelper")
        .Function("SetClickOKCallback", [](SceneObject& object, std::function<void()> callback) {
            // The callback is moved into the screen and replaces the one set before. If the object
            // has no GradeScreen, the callback is dropped without a message.
            if (auto* const screen = object.GetComponent<GradeScreen>()) screen->ClickOkCallBack = std::move(callback);
        });
}

// The position of ForScripts() in a chain matters: the entries after it are those for scripts. For
// the scroll views, the counts and the prefab name come before it, and the callbacks and the
// functions that drive the list come after it.
void DescribeLists() {
    DescribeComponent<LoopScrollView_Wq>("LoopScrollView_Wq");
    DescribeComponent<ScrollViewUIOrder>("ScrollViewUIOrder");
    DescribeComponent<ScrollViewIncLoad>("ScrollViewIncLoad")
        .HC_MEMBERS(ScrollViewIncLoad, maxLineNum, preloadLineNum)
        .ForScripts()
        .HC_MEMBERS(ScrollViewIncLoad, onAcquireItem, onDestroyItem)
        .HC_PROPERTIES(ScrollViewIncLoad, holdItem)
        .HC_GETTERS(ScrollViewIncLoad, curItemNum)
        .HC_FUNCTIONS(ScrollViewIncLoad, Refresh);
    DescribeComponent<ScrollViewAsyncLoadItem>("ScrollViewAsyncLoadItem")
        .HC_MEMBERS(ScrollViewAsyncLoadItem, PrefabName, LoadCountOnce, NeedSetGOActive)
        .ForScripts()
        .HC_MEMBERS(ScrollViewAsyncLoadItem, OnFillItemData, OnLoadComplete)
        .HC_FUNCTIONS(ScrollViewAsyncLoadItem, Refresh, StartLoad, WrapContent, SetGameObjectActive);
}

void DescribeFashion() {
    using Row = Fashion_OBB_item;
    DescribeComponent<FashionBuy>("FashionBuy")
        .ForScripts()
        .HC_MEMBERS(FashionBuy, _select, _onBuySelectOne)
        .HC_PROPERTIES(FashionBuy, ConfigItem)
        .HC_FUNCTIONS(FashionBuy, OnClickClose);
    DescribeComponent<Row>("Fashion_OBB_item")
        .ForScripts()
        .HC_MEMBERS(Row, _selectIndex, _isSelect, _onItemChangeDelegate, _onDropDownDelegate)
        .HC_PROPERTIES(Row, ConfigItem)
        .HC_FUNCTIONS(Row, OnSelectDayChange, OnCheckBoxClick, OnClickDropDown, closeDropDown, updateDropDown);
    DescribeComponent<Fashion_OBB_item_selectTime>("Fashion_OBB_item_selectTime");
    DescribeComponent<Fashion_OBB_item_selectTime_subItem>("Fashion_OBB_item_selectTime_subItem");
    // FDItem and FDItemMgr aren't components, so they are registered with ClassInfo::Describe and
    // not with DescribeComponent.
    ClassInfo::Describe<FDItem>("FDItem").ForScripts().HC_MEMBERS(FDItem, _fashionID, _gender, _isDressOn, _isTry,
                                                                  _isExpired);
    ClassInfo::Describe<FDItemMgr>("FDItemMgr")
        .ForScripts()
        .Function("New", [] { return std::make_shared<FDItemMgr>(); })
        .HC_MEMBERS(FDItemMgr, _FDItems)
        .HC_FUNCTIONS(FDItemMgr, init, getFDItemByFashionID, setAllNotTry);
}

void DescribeLottery() {
    using Show = GoodsLotteryPopupEffect;
    DescribeComponent<Show>("GoodsLotteryPopupEffect")
        .HC_MEMBERS(Show, nodes, blueEffect, yellowEffect, playTime, flyTime);
    // LotteryConfig is a configuration class, not a widget of the hall, so it is extended here and
    // not described. Both functions ignore the config that they are called on and work on the
    // popup passed to them.
    ClassInfo::Extend<LotteryConfig>()
        .Function("RegistEffectCallBack",
                  [](const LotteryConfig&, std::function<void(int32_t)> callback, SceneObject& popup) {
                      // Sets what runs when the popup's OnFlyOver is called; a second registration
                      // replaces the first.
                      if (auto* const show = popup.GetComponent<Show>()) show->OnFlyOver = std::move(callback);
                  },
                  {"callback", "go"})
        .Function("TriggerOnClick",
                  [](const LotteryConfig&, SceneObject& popup) {
                      if (auto* const show = popup.GetComponent<Show>()) show->OnClickCallBack();
                  },
                  {"go"});
}

void DescribeWidgetsOfHall() {
    DescribeComponent<RadarItem>("RadarItem")
        .HC_MEMBERS(RadarItem, sortZorder)
        .HC_FUNCTIONS(RadarItem, drawRadar, setZorder);
    DescribeComponent<CaptainInfoDisplay>("CaptainInfoDisplay").HC_FUNCTIONS(CaptainInfoDisplay, setScale, Show);
    // The second type is the base class DragDropItem; it is named for both drag classes here, and
    // the other widgets do without it.
    DescribeComponent<ItemAssistRoleDrag, DragDropItem>("ItemAssistRoleDrag")
        .ForScripts()
        .HC_MEMBERS(ItemAssistRoleDrag, onRelease);
    DescribeComponent<UIDragDropItemEvent, DragDropItem>("UIDragDropItemEvent")
        .ForScripts()
        .Member<&UIDragDropItemEvent::onDragStart>("OnDragStart")
        .Member<&UIDragDropItemEvent::onDragDrop>("OnDragDrop");
    DescribeComponent<UIDragPageNum>("UIDragPageNum")
        .HC_MEMBERS(UIDragPageNum, goDuplicate)
        .HC_FUNCTIONS(UIDragPageNum, SetPage);
    DescribeComponent<SliderDectector>("SliderDectector")
        .HC_MEMBERS(SliderDectector, adjust)
        .ForScripts()
        .HC_MEMBERS(SliderDectector, leftDlg, rightDlg);
    DescribeComponent<PVEEntrance>("PVEEntrance").ForScripts().HC_MEMBERS(PVEEntrance, onClose, onCareer, onTour);
    DescribeComponent<ShowProp>("ShowProp").HC_MEMBERS(ShowProp, intProp);
}

}  // namespace

// Stands outside the unnamed namespace because the header declares it too. It can be called
// without DescribeHallUI, so it must not rely on anything that the other functions here register.
void DescribeSlotMachine() {
    DescribeComponent<SlotMachine>("SlotMachine")
        .HC_MEMBERS(SlotMachine, itemPrefab, itemCount, itemDuration, minSpeed, maxSpeed, preselectedItemIndex)
        .HC_FUNCTIONS(SlotMachine, Begin, End, OnHandleClick, OnHandleClickTest)
        .ForScripts()
        .HC_MEMBERS(SlotMachine, selectedItem, onCreateItem, onEnd, onHandleClick);
}

// The functions of the unnamed namespace can be reached only from here, so a new group must be
// added to this list or its classes stay unregistered.
void DescribeHallUI() {
    DescribeLoginScreens();
    DescribeRanked();
    DescribeLists();
    DescribeFashion();
    DescribeLottery();
    DescribeWidgetsOfHall();
    DescribeSlotMachine();
}

}  // namespace hc
