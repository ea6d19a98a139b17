// A long list that grows as it is pulled beyond an end, and drops as many lines at the other. It stands beside a scroll
// view with a Grid below it, and asks its screen for each cell.
#pragma once

#include <deque>
#include <functional>

#include "base/Event.h"
#include "stage/objects/SceneObject.h"

namespace hc {

class Grid;
class ScrollView;

class ScrollViewIncLoad : public Component {
public:
    int32_t maxLineNum = 30;     // that are kept
    int32_t preloadLineNum = 3;  // beyond those that are needed
    // Makes a row's cell below the grid; none when there is no such row.
    std::function<SceneObject*(int32_t row, Transform* grid)> onAcquireItem;
    std::function<void(int32_t row, SceneObject* cell)> onDestroyItem;

    // From the first row again.
    void Refresh();
    int32_t curItemNum() const { return static_cast<int32_t>(items.size()); }

    // A cell that is not destroyed when its line is dropped, but switched off and parked; until another is held, or the
    // list ends.
    SceneObject* holdItem() const { return _holdItem.get(); }
    void set_holdItem(SceneObject* cell);

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override { m_dragEnd = {}; }
    void OnDestroyed() override { set_holdItem(nullptr); }

private:
    void OnDragFinished();
    void LoadItems(bool isLoadNext, float totalSpace);
    void DestroyOverflow(bool isDestroyFront);
    void Drop(int32_t row, SceneObject* cell);
    // Moves the view towards the list's end.
    void Advance(int32_t lines);
    // How far it must move to fill its panel: below 0 when it was pulled beyond its end.
    float Overshoot();
    float lineSize() const;
    int32_t endIndex() const { return startIndex + curItemNum(); }

    Ref<ScrollView> scroll;
    Ref<Grid> grid;
    std::deque<Ref<SceneObject>> items;  // of the rows from startIndex on
    int32_t startIndex = 0;
    int32_t maxPerLine = 1;
    bool isHorizontal = false;
    Ref<SceneObject> _holdItem;
    Subscription m_dragEnd;
};

}  // namespace hc
