// One reel behind a clipping panel "ScrollArea", and a lever "Handle". Its items move down, each by a tween of its own
// over the same span; one that has left is parked, and comes in again at the top. The Animator beside it sets the pace
// through `itemDuration`, and calls End. Then the reel runs on until the winner stands on the centre line.
#pragma once

#include <deque>
#include <functional>
#include <vector>

#include "base/Event.h"
#include "stage/objects/Component.h"

namespace hc {

class TweenPosition;

class SlotMachine : public Component {
public:
    Ref<SceneObject> itemPrefab;
    int32_t itemCount = 3;
    float itemDuration = 1;  // seconds for the whole span
    float minSpeed = 0.5f, maxSpeed = 1.2f;
    int32_t preselectedItemIndex = -1;  // of the one that must win

    Ref<SceneObject> selectedItem, preselectedItem;
    std::function<void(SceneObject* item, int32_t index)> onCreateItem;
    std::function<void(SceneObject* item)> onEnd;
    std::function<void(SceneObject* handle)> onHandleClick;

    // Before it has started, it begins as soon as it has.
    void Begin();
    void End();
    void OnHandleClick();

    // Handlers with which to try a template.
    static void OnCreateItem(SceneObject* item, int32_t index);
    static void OnEnd(SceneObject* item);
    void OnHandleClickTest() { Begin(); }

protected:
    void OnCreated() override;
    void OnStarted() override;
    void OnUpdate(const StageTime& time) override;
    void OnLateUpdate(const StageTime& time) override;

private:
    void MakeItems();
    void MakeTweens();
    void FillReel();
    // None while no item is parked.
    TweenPosition* Append(float y);
    void Park(const TweenPosition& finished);
    void PlaceAt(TweenPosition& item, float y) const;
    void Align();
    void SetHandleEnabled(bool isEnabled) const;

    std::vector<Ref<TweenPosition>> tweeners;
    std::deque<Ref<TweenPosition>> visibleQ, invisibleQ;  // the first from the bottom up
    std::vector<Subscription> m_arrivals;
    int scrollAreaHeight = 0, itemHeight = 0;
    float m_reach = 0;  // of the span, to either side of the centre
    bool inAligning = false, initialized = false, autoBegin = false, m_isSpinning = false;
};

}  // namespace hc
