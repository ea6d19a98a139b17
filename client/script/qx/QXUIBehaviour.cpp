/*
 * Forwards the events of the listed widgets to functions of the script. OnCreated() subscribes a
 * handler to each widget that is set, and m_subscriptions keeps these connections until
 * OnDestroyed() clears them. Most handlers take no parameters: they look up the current touch,
 * tween or progress bar and pass its data on with Tell(). Clicks from buttons and released
 * triggers share one timer, which OnUpdate() advances and onColiders() checks and resets.
 */
#include "client/script/qx/QXUIBehaviour.h"

#include <functional>

#include "client/script/qx/QXConfig.h"
#include "stage/play/Tweens.h"
#include "stage/touch/EventListener.h"
#include "stage/touch/UICamera.h"
#include "stage/widgets/Button.h"
#include "stage/widgets/CentreOnChild.h"
#include "stage/widgets/Input.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/ProgressBar.h"
#include "stage/widgets/ScrollView.h"
#include "stage/widgets/WrapContent.h"

namespace hc {

namespace {

// Returns a default touch if there is no current camera, so the handlers can read the fields
// without checking.
UITouch CurrentTouch() {
    return UICamera::Current() ? UICamera::Current()->touch() : UITouch();
}

}  // namespace

// The generic lambda accepts and drops whatever arguments an event passes, so one kind of handler
// fits events with different signatures. It captures `this`, so the subscription must end before
// this object does. The call through the member pointer still reaches an override in a subclass.
// Widgets that the template leaves unset are skipped.
template <class Widget, class Events>
void QXUIBehaviour::Subscribe(const std::vector<Ref<Widget>>& widgets, Events event, void (QXUIBehaviour::*handler)()) {
    for (const Ref<Widget>& widget : widgets) {
        if (widget)
            m_subscriptions.push_back(((*widget).*event).Add([this, handler](auto&&...) { (this->*handler)(); }));
    }
}

void QXUIBehaviour::OnCreated() {
    QXBehaviour::OnCreated();
    SubscribeToTriggers();
    SubscribeToLists();
    Subscribe(mButtons, &Button::onClick, &QXUIBehaviour::onColiders);
    Subscribe(mProgressBar, &ProgressBar::onChange, &QXUIBehaviour::onSliderValueChange);
    Subscribe(mUIInput, &Input::onChange, &QXUIBehaviour::onInputChange);
    // The four kinds of tween share the event Tween::onFinished. The list that holds a tween
    // therefore decides which callback of the script it reaches.
    Subscribe(mTweenScale, &Tween::onFinished, &QXUIBehaviour::onFinishTweenScale);
    Subscribe(mTweenPosition, &Tween::onFinished, &QXUIBehaviour::onFinishTweenPos);
    Subscribe(mTweenAlpha, &Tween::onFinished, &QXUIBehaviour::onFinishTweenAlpha);
    Subscribe(mTweenRotation, &Tween::onFinished, &QXUIBehaviour::onFinishTweenRot);
}

void QXUIBehaviour::SubscribeToTriggers() {
    Subscribe(mTriggers_, &EventListener::onDragStart, &QXUIBehaviour::onDragStart);
    Subscribe(mTriggers_, &EventListener::onDrag, &QXUIBehaviour::onDrag);
    Subscribe(mTriggers_, &EventListener::onDragOver, &QXUIBehaviour::onDragOver);
    Subscribe(mTriggers_, &EventListener::onDragEnd, &QXUIBehaviour::onDragEnd);
    for (const Ref<EventListener>& trigger : mTriggers_) {
        if (!trigger) continue;
        // One event reports both press and release, so it needs its own lambda to read `isDown`. A
        // release first counts as a click, subject to the click timer, and then calls onRelese(),
        // which the timer doesn't hold back. The script thus hears of the click before the
        // release.
        m_subscriptions.push_back(trigger->onPress.Add([this](SceneObject&, bool isDown) {
            if (isDown) return onPress();
            onEventOnColiders();
            onRelese();
        }));
    }
}

void QXUIBehaviour::SubscribeToLists() {
    Subscribe(mScroll, &ScrollView::onStoppedMoving, &QXUIBehaviour::onScrollStoppedMoving);
    Subscribe(mCenterOnChild, &CentreOnChild::onFinished, &QXUIBehaviour::onCenterSpringFinished);
    // These handlers need the event's arguments, which Subscribe() would drop, so they are bound
    // directly.
    for (const Ref<CentreOnChild>& pages : mCenterOnChild) {
        if (pages)
            m_subscriptions.push_back(pages->onCentre.Add(std::bind_front(&QXUIBehaviour::OnCenterCallback, this)));
    }
    for (const Ref<WrapContent>& list : mWrapContent) {
        if (list)
            m_subscriptions.push_back(
                list->onInitializeItem.Add(std::bind_front(&QXUIBehaviour::onInitializeItem, this)));
    }
}

void QXUIBehaviour::OnUpdate(const StageTime& time) {
    // Counts only up to the limit. After a click that counted, frames of 0.06 s give 0.06, 0.12,
    // 0.18 and 0.24, so clicks count again after the fourth update. The timer starts at the limit,
    // so the very first click counts.
    if (mOnClickInvateTime < mOnClickTimeDef) mOnClickInvateTime += time.realSeconds();
}

void QXUIBehaviour::setPanelLayer(int32_t addedDepth) {
    // Keeps only the last digit of the old depth, so repeated calls don't add up: a depth of 12
    // becomes 32 with 30, and then 52 with 50. This needs an `addedDepth` that is a multiple of
    // 10, since 35 would turn 12 into 37 and lose the digit 2. Panels with the depths 12 and 22
    // end up at the same depth.
    for (const Ref<Panel>& panel : mPanels) {
        if (panel) panel->depth = addedDepth + panel->depth % 10;
    }
}

// --- touches

void QXUIBehaviour::onColiders() {
    // The timer belongs to the whole behaviour, so a click on one button also blocks the others
    // for a moment. An ignored click doesn't restart the wait.
    if (mOnClickInvateTime < mOnClickTimeDef) return;
    mOnClickInvateTime = 0;
    QXBehaviour::onColiders();
}

void QXUIBehaviour::onPress() {
    Tell(QXConfig::_onPress_ref_, CurrentTouch().pressed, LastHit());
}

void QXUIBehaviour::onRelese() {
    // Without a hit object the script isn't told of the release, whereas onPress() calls the
    // script in any case.
    if (SceneObject* const hit = LastHit()) Tell(QXConfig::_onRelese_ref_, hit);
}

void QXUIBehaviour::onDragStart() {
    Tell(QXConfig::_onDragStart_ref_, CurrentTouch().dragged);
}

void QXUIBehaviour::onDrag() {
    const UITouch touch = CurrentTouch();
    Tell(QXConfig::_onDrag_ref_, touch.dragged, touch.delta);
}

// Passes `current` before `dragged`. onDragEnd() passes them in the opposite order, and the
// script's functions rely on the position of each argument.
void QXUIBehaviour::onDragOver() {
    const UITouch touch = CurrentTouch();
    Tell(QXConfig::_onDragOver_ref_, touch.current, touch.dragged);
}

void QXUIBehaviour::onDragEnd() {
    const UITouch touch = CurrentTouch();
    Tell(QXConfig::_onDragEnd_ref_, touch.dragged, touch.current);
}

// --- widgets

void QXUIBehaviour::TellFinishedTween(std::string_view callback) const {
    // Subscribe() drops the event's arguments, so the tween comes from Tween::current(). If there
    // is none, the script isn't called.
    if (const Tween* const tween = Tween::current()) Tell(callback, tween->object());
}

void QXUIBehaviour::onFinishTweenScale() {
    TellFinishedTween(QXConfig::_onFinish_TweenScale_);
}

void QXUIBehaviour::onFinishTweenPos() {
    TellFinishedTween(QXConfig::_onFinish_TweenPos_);
}

void QXUIBehaviour::onFinishTweenAlpha() {
    TellFinishedTween(QXConfig::_onFinish_TweenAlpha_);
}

void QXUIBehaviour::onFinishTweenRot() {
    TellFinishedTween(QXConfig::_onFinish_TweenRot_);
}

void QXUIBehaviour::onSliderValueChange() {
    // The script gets the value alone, without the bar that it belongs to.
    if (const ProgressBar* const bar = ProgressBar::Current()) Tell(QXConfig::_onSliderValueChange_ref_, bar->value());
}

void QXUIBehaviour::onInputChange() {
    Tell(QXConfig::_onUIInput_ref);
}

void QXUIBehaviour::onInitializeItem(SceneObject& item, int32_t wrapIndex, int32_t realIndex) {
    // One handler serves all lists in mWrapContent, so the item's parent goes along as the last
    // argument.
    Tell(QXConfig::_onInitializeItem_ref_, item, wrapIndex, realIndex, item.parent());
}

void QXUIBehaviour::OnCenterCallback(SceneObject& centred) {
    Tell(QXConfig::_onCenterCallback_ref_, centred, centred.parent());
}

void QXUIBehaviour::onCenterSpringFinished() {
    Tell(QXConfig::_onCenterSpringFinished_ref_);
}

void QXUIBehaviour::onScrollStoppedMoving() {
    Tell(QXConfig::_ScrollStoppedMoving_ref_);
}

}  // namespace hc
