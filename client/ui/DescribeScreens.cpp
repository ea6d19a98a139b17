/*
 * Registers the components of popups, screens and scenes under text names, with the members,
 * properties and functions that can be reached through those names. DescribeScreens() is the way
 * in: it defines two tags and then runs one helper for each group. A class's registered name is a
 * string of its own, so renaming the C++ class doesn't change it.
 */
#include "client/ui/DescribeUI.h"
#include "client/ui/NativePopups.h"
#include "client/ui/Placeholders.h"
#include "client/ui/SceneLoading.h"
#include "client/ui/SceneParts.h"
#include "client/ui/ScreenParts.h"
#include "client/ui/UIWait.h"
#include "client/ui/widgets/GuideTip.h"
#include "stage/objects/Describe.h"
#include "stage/widgets/Label.h"

namespace hc {

namespace {

// A class registered by name alone, such as UITips, exposes nothing of its own here. A new member
// stays unreachable by name until it is added to the class's list.
void DescribePopups() {
    DescribeComponent<UIForm>("UIForm");
    ClassInfo::DescribeEnum<ShowHideDirection>("UIForm.ShowHideDirection");
    DescribeComponent<UIManagedPanel>("UIManagedPanel");
    DescribeComponent<UIWait>("UIWait").HC_MEMBERS(UIWait, timeoutTip);
    DescribeComponent<PopupMessage>("PopupMessage");
    // UIForm is passed as the base type and is already registered above.
    DescribeComponent<UIMessageBox, UIForm>("UIMessageBox")
        .HC_MEMBERS(UIMessageBox, txtMsg, txtTitle)
        .HC_FUNCTIONS(UIMessageBox, OnBtnOK, OnBtnCancel);
    DescribeComponent<UITips>("UITips");
    // Unlike the other popups here, GuideTip is also marked for scripts, and so has the longest
    // list.
    DescribeComponent<GuideTip>("GuideTip")
        .ForScripts()
        .HC_PROPERTIES(GuideTip, tip, firstButtonText, firstButtonVisible, nextButtonVisible, enableFullscreenClick,
                       instructorVisible, instructor, instructorPos)
        .HC_MEMBERS(GuideTip, onFirstButtonClick, onFullscreenClick)
        .HC_FUNCTIONS(GuideTip, Show, Hide, AutoHide);
    DescribeComponent<UIPopuQueue>("UIPopuQueue");
    DescribeComponent<Tip>("Tip");
    DescribeComponent<TipWithTween>("TipWithTween");
    DescribeComponent<UnlockRadiance>("UnlockRadiance");
    DescribeComponent<SceneLoading>("SceneLoading");
}

// Registers T with two functions called "Replace". One acts on the placeholder itself and returns
// nothing; the other takes a scene object and returns the result of ReplaceObject(). The lambdas
// spell out the argument types that tell the two apart.
template <class T>
void DescribePlaceholder(std::string_view name) {
    DescribeComponent<T, Placeholder>(name)
        .Function("Replace", [](T& placeholder) { placeholder.Replace(); })
        .Function("Replace", [](SceneObject* obj) { return Placeholder::ReplaceObject(obj); });
}

void DescribeParts() {
    DescribeComponent<TextKey>("TextKey").HC_MEMBERS(TextKey, key);
    DescribeComponent<ButtonSound>("ButtonSound").HC_MEMBERS(ButtonSound, clip);
    DescribeComponent<ReturnButton>("ReturnButton")
        .Function<&ReturnButton::ButtonPressed>("ButtonPressed", {"isPress"});
    DescribeComponent<FollowScreenShape>("FollowScreenShape");
    DescribeComponent<UIAdapt>("UIAdapt").HC_MEMBERS(UIAdapt, ratio);
    DescribeComponent<LoadBarAdaptive>("LoadBarAdaptive");
    DescribeComponent<UICloseOnClick>("UICloseOnClick")
        .ForScripts()
        .HC_MEMBERS(UICloseOnClick, closeCallBack)
        .HC_FUNCTIONS(UICloseOnClick, SelfClicked);
    DescribeComponent<Placeholder>("Placeholder")
        .HC_MEMBERS(Placeholder, templateObj)
        .ForScripts()
        .HC_GETTERS(Placeholder, spawnedObj);
    // Both pass Placeholder as their base type, so they come after its own registration.
    DescribePlaceholder<SceneObjectPlaceholder>("SceneObjectPlaceholder");
    DescribePlaceholder<WidgetPlaceholder>("WidgetPlaceholder");
}

void DescribeSceneParts() {
    DescribeComponent<SceneTrigger>("SceneTrigger").HC_MEMBERS(SceneTrigger, oneShot);
    DescribeComponent<CombineScene>("CombineScene");
    // The spelling is part of the registered name; changing it would register a different name.
    DescribeComponent<DontDestory>("DontDestory");
}

}  // namespace

void DescribeScreens() {
    Tag::Define("Popups");
    Tag::Define("UICamera");
    DescribePopups();
    DescribeParts();
    DescribeSceneParts();
}

}  // namespace hc
