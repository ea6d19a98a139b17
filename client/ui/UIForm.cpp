/*
 * Shows and hides a form, with an optional roll animation. mShow holds the wanted state and
 * changes at once, so repeated calls do nothing, while the object itself may stay active until
 * crRollOutAndHide() has finished.
 */
#include "client/ui/UIForm.h"

#include "stage/objects/SceneObject.h"
#include "stage/play/ClipPlayer.h"
#include "stage/widgets/Depths.h"

namespace hc {

namespace {

constexpr double kRollOutSeconds = 1;

ClipPlayer* RollerOf(const SceneObject& form) {
    ClipPlayer* const player = form.GetComponent<ClipPlayer>();
    return player && player->enabled() ? player : nullptr;
}

void Roll(ClipPlayer& player, ShowHideDirection dir, std::string_view leftClip, std::string_view rightClip) {
    player.Rewind();
    if (dir != ShowHideDirection::none) player.Play(dir == ShowHideDirection::left ? leftClip : rightClip);
}

}  // namespace

void UIForm::DoShowUI(ShowHideDirection dir) {
    if (mShow) return;
    mShow = true;
    _DoShowUI(dir);
    _OnShow();
    if (onShow) onShow();
}

void UIForm::_DoShowUI(ShowHideDirection dir) {
    StopAllRoutines();  // the form may still be rolling out
    object().SetActive(true);
    BringForward(object());
    if (ClipPlayer* const player = RollerOf(object())) Roll(*player, dir, "UIRollInL", "UIRollInR");
}

void UIForm::DoHideUI(ShowHideDirection dir) {
    if (!mShow) return;
    mShow = false;
    // A form in an inactive hierarchy or without an enabled ClipPlayer can't roll, so it is
    // switched off at once.
    if (dir != ShowHideDirection::none && RollerOf(object()) && object().activeInHierarchy()) {
        StartRoutine(crRollOutAndHide(dir));
    } else {
        object().SetActive(false);
    }
    _OnHide();
}

Routine UIForm::crRollOutAndHide(ShowHideDirection dir) {
    ClipPlayer* const player = RollerOf(object());
    if (!player) co_return;
    Roll(*player, dir, "UIRollOutL", "UIRollOutR");
    // If the form is shown again during this wait, _DoShowUI() stops this routine; otherwise the
    // next step would switch off a visible form.
    co_await WaitSeconds(kRollOutSeconds);
    object().SetActive(false);
}

}  // namespace hc
