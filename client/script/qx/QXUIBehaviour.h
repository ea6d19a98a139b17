// A behaviour that also reports events of widgets to its script: clicks, drags, changes and finished tweens. Its
// template lists the widgets. A click that follows the last reported one too soon is ignored. Unlike QXBehaviour, this
// class never calls the script's "OnDestroy" and "onBehaviourUpdate".
#pragma once

#include <vector>

#include "base/Event.h"
#include "client/script/qx/QXBehaviour.h"

namespace hc {

class Button;
class CentreOnChild;
class EventListener;
class Input;
class Panel;
class ProgressBar;
class ScrollView;
class TweenAlpha;
class TweenPosition;
class TweenRotation;
class TweenScale;
class WrapContent;

class QXUIBehaviour : public QXBehaviour {
public:
    // Seconds during which further clicks are ignored.
    static constexpr float mOnClickTimeDef = 0.2f;

    std::vector<Ref<WrapContent>> mWrapContent;
    std::vector<Ref<Panel>> mPanels;
    std::vector<Ref<Button>> mButtons;
    std::vector<Ref<EventListener>> mTriggers_;
    std::vector<Ref<ProgressBar>> mProgressBar;
    std::vector<Ref<TweenPosition>> mTweenPosition;
    std::vector<Ref<TweenAlpha>> mTweenAlpha;
    std::vector<Ref<TweenScale>> mTweenScale;
    std::vector<Ref<TweenRotation>> mTweenRotation;
    std::vector<Ref<CentreOnChild>> mCenterOnChild;
    std::vector<Ref<Input>> mUIInput;
    std::vector<Ref<ScrollView>> mScroll;

    void setPanelLayer(int32_t addedDepth);
    void attachToNode(QXContainer* container, Transform* parent, int32_t index) {}

    // --- touches
    void onColiders() override;
    virtual void onEventOnColiders() { onColiders(); }
    virtual void onPress();
    void onRelese();
    virtual void onDragStart();
    virtual void onDrag();
    virtual void onDragOver();
    virtual void onDragEnd();

    // --- widgets
    virtual void onFinishTweenScale();
    virtual void onFinishTweenPos();
    virtual void onFinishTweenAlpha();
    virtual void onFinishTweenRot();
    void onSliderValueChange();
    void onInputChange();
    void onInitializeItem(SceneObject& item, int32_t wrapIndex, int32_t realIndex);
    void OnCenterCallback(SceneObject& centred);
    void onCenterSpringFinished();
    void onScrollStoppedMoving();

    void OnCreated() override;
    void OnUpdate(const StageTime& time) override;
    void OnDestroyed() override { m_subscriptions.clear(); }

private:
    // Subscribes a handler without parameters to the given event of each widget in `widgets`.
    template <class Widget, class Events>
    void Subscribe(const std::vector<Ref<Widget>>& widgets, Events event, void (QXUIBehaviour::*handler)());
    void SubscribeToTriggers();
    void SubscribeToLists();
    void TellFinishedTween(std::string_view callback) const;

    float mOnClickInvateTime = mOnClickTimeDef;  // real seconds since the last click that counted
    std::vector<Subscription> m_subscriptions;
};

}  // namespace hc
