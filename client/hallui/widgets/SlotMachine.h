// One reel behind a clipping panel "ScrollArea", and a lever "Handle". Its items go round: one that has left at the
// bottom comes in again at the top. Where each stands follows from how far the reel has rolled. The Animator beside it
// sets the pace through `itemDuration`, and calls End. Then the reel rolls on until the winner stands on the centre
// line.
#pragma once

#include <functional>
#include <vector>

#include "stage/objects/Component.h"

namespace hc {

class SlotMachine : public Component {
public:
    Ref<SceneObject> itemPrefab;
    int32_t itemCount = 3;
    float itemDuration = 1;  // seconds in which an item crosses the area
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

private:
    void MakeItems();
    void Measure();
    void PlaceItems();
    float HeightOf(size_t item) const;
    size_t Winner() const;
    void Stop();
    void SetHandleEnabled(bool isEnabled) const;

    std::vector<Ref<SceneObject>> m_items;  // as they follow each other, upwards
    int scrollAreaHeight = 0, itemHeight = 0;
    float m_reach = 0;      // of the way through the area, to either side of the centre
    float m_start = 0;      // where the first item stood
    float m_rolled = 0;     // since then, downwards
    float m_restOfWay = 0;  // to the winner, below 0 when it is upwards
    bool inAligning = false, initialized = false, autoBegin = false, m_isSpinning = false;
};

}  // namespace hc
