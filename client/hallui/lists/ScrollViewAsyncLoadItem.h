// A list whose cells are made over several frames, so that its screen opens at once. They are kept for the next
// filling; in a vertical list those far from the view are switched off. When its screen is hidden meanwhile, the
// filling begins again with the screen. It stands beside a scroll view with a Grid below it.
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
    std::string PrefabName;     // a cell's template
    int32_t LoadCountOnce = 1;  // new cells a frame; 0: all at once
    bool NeedSetGOActive = true;
    std::function<void(int32_t row, SceneObject* cell)> OnFillItemData;
    std::function<void()> OnLoadComplete;  // only once

    // The filling begins in the late update, from the first row.
    void Refresh(int32_t count);
    void StartLoad();
    void WrapContent();
    void SetGameObjectActive(SceneObject& cell, bool inLoadingList) const;

protected:
    void OnCreated() override;
    void OnEnabled() override { isStartLoad |= m_isLoading; }
    void OnLateUpdate(const StageTime& time) override;

private:
    Routine Load();
    SceneObject* CellFor(int32_t row);
    int32_t columns() const;
    bool hidesFarCells() const;
    void FollowMoves();

    Ref<ScrollView> scroll;
    Ref<Grid> grid;
    std::vector<Ref<SceneObject>> goList;
    int32_t itemCount = 0;
    bool isStartLoad = false;
    bool m_isLoading = false;
    RoutineHandle m_load;
    Subscription m_moves;
};

// When the opening clip of its Animator is half over, the scroll views below it lay themselves out again.
class ScrollViewUIOrder : public Component {
protected:
    void OnEnabled() override { StartRoutine(WaitForHalfOfClip()); }
    virtual void OnAnimationFinish();

private:
    Routine WaitForHalfOfClip();
};

}  // namespace hc
