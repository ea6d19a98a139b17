// A slot machine with one reel, behind a clipping panel "ScrollArea", and a lever "Handle". Items that leave at the
// bottom come in again at the top; their positions depend only on how far the reel has rolled. The object's Animator
// sets the speed through `itemDuration`, and calls End(). Then the reel rolls on until the winning item is on the
// centre line.
#pragma once

#include <functional>
#include <vector>

#include "stage/objects/Component.h"

namespace hc {

class SlotMachine : public Component {
public:
    Ref<SceneObject> itemPrefab;
    int32_t itemCount = 3;
    float itemDuration = 1;  // seconds that an item takes to cross the scroll area
    float minSpeed = 0.5f, maxSpeed = 1.2f;
    int32_t preselectedItemIndex = -1;  // the item that must win; -1 for any

    Ref<SceneObject> selectedItem, preselectedItem;
    std::function<void(SceneObject* item, int32_t index)> onCreateItem;
    std::function<void(SceneObject* item)> onEnd;
    std::function<void(SceneObject* handle)> onHandleClick;

    // Starts a spin. If the component hasn't started yet, the spin begins when it does.
    void Begin();
    void End();
    void OnHandleClick();

    // Simple handlers for testing the XML template of a slot machine.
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

    std::vector<Ref<SceneObject>> m_items;  // in their order on the reel, from bottom to top
    int scrollAreaHeight = 0, itemHeight = 0;
    float m_reach = 0;      // distance from the centre line down to where an item leaves the scroll area
    float m_start = 0;      // vertical position of the first item before the first spin
    float m_rolled = 0;     // distance that the reel has rolled down
    float m_restOfWay = 0;  // distance left until the winner is on the centre line; below 0: upwards
    bool inAligning = false, initialized = false, autoBegin = false, m_isSpinning = false;
};

}  // namespace hc
