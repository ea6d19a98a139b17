// A long list that loads more lines when the player pulls it beyond an end, and then removes lines at the other end.
// The screen provides the cells through `onAcquireItem`. Add this component to a scroll view that has a Grid among its
// descendants.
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
    int32_t maxLineNum = 30;     // maximum number of lines that are loaded
    int32_t preloadLineNum = 3;  // number of extra lines that are loaded in advance
    // Creates the cell of a row, as a child of `grid`. Returns nullptr if there is no such row.
    std::function<SceneObject*(int32_t row, Transform* grid)> onAcquireItem;
    // Called before a cell is removed because the list has too many lines. Refresh() doesn't call it.
    std::function<void(int32_t row, SceneObject* cell)> onDestroyItem;

    // Clears the list, and loads it again from the first row.
    void Refresh();
    int32_t curItemNum() const { return static_cast<int32_t>(items.size()); }

    // A cell that isn't destroyed when its line is removed, but only deactivated. A deactivated cell is destroyed when
    // another one is set here, or with the list.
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
    // Scrolls by a number of lines towards the end of the list; below 0: towards its beginning.
    void Advance(int32_t lines);
    // Returns how far the player has pulled the list beyond its beginning. Below 0: beyond its end.
    float Overshoot();
    float lineSize() const;
    int32_t endIndex() const { return startIndex + curItemNum(); }

    Ref<ScrollView> scroll;
    Ref<Grid> grid;
    std::deque<Ref<SceneObject>> items;  // cells of the rows from startIndex on
    int32_t startIndex = 0;
    int32_t maxPerLine = 1;
    bool isHorizontal = false;
    Ref<SceneObject> _holdItem;
    Subscription m_dragEnd;
};

}  // namespace hc
