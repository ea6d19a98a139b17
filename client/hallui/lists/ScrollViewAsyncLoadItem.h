// A list that creates its cells over several frames, so that its screen opens without a delay. The cells are reused
// when the list is filled again. In a vertical list, cells far from the view are switched off. If the screen is hidden
// while the list is being filled, filling starts again when the screen is shown. Add this component to a scroll view
// that has a Grid among its descendants.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "base/Event.h"
#include "stage/objects/Component.h"

namespace hc {

class Grid;
class ScrollView;

class ScrollViewAsyncLoadItem : public Component {
public:
    std::string PrefabName;     // path of the cells' XML template
    int32_t LoadCountOnce = 1;  // number of new cells per frame; 0: all in one frame
    bool NeedSetGOActive = true;
    std::function<void(int32_t row, SceneObject* cell)> OnFillItemData;
    std::function<void()> OnLoadComplete;  // called once, then cleared

    // Fills the list with `count` rows and scrolls to the first one. Starts after this frame's updates.
    void Refresh(int32_t count);
    void StartLoad();
    void WrapContent();
    void SetGameObjectActive(SceneObject& cell, bool inLoadingList) const;

protected:
    void OnCreated() override;
    void OnEnabled() override { isStartLoad |= m_isLoading; }
    // Before the late update, in which the hall's guides look for a cell to point at.
    void OnPose(const StageTime& time) override { StartRequestedLoad(); }
    void OnLateUpdate(const StageTime& time) override { StartRequestedLoad(); }

private:
    void StartRequestedLoad();
    Routine Load();
    SceneObject* CellFor(int32_t row);
    int32_t columns() const;
    bool hidesFarCells() const;
    void ListenToScrolling();

    Ref<ScrollView> scroll;
    Ref<Grid> grid;
    std::vector<Ref<SceneObject>> goList;
    int32_t itemCount = 0;
    bool isStartLoad = false;
    bool m_isLoading = false;
    RoutineHandle m_load;
    Subscription m_moves;
};

// Lays out all scroll views among this object's descendants again. This happens halfway through the animation clip that
// the object's Animator plays when the object is shown.
class ScrollViewUIOrder : public Component {
protected:
    void OnEnabled() override { StartRoutine(WaitForHalfOfClip()); }
    virtual void OnAnimationFinish();

private:
    Routine WaitForHalfOfClip();
};

}  // namespace hc
