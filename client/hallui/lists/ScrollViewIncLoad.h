// A long list that loads more lines when the player pulls it beyond an end, and then drops lines at the other end. It
// gets each cell from its screen. Add this component to a scroll view that has a Grid below it.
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
    int32_t maxLineNum = 30;     // largest number of lines that are kept
    int32_t preloadLineNum = 3;  // lines that are loaded beyond those that are needed
    // Creates the cell of a row below the grid. Returns nullptr if there is no such row.
    std::function<SceneObject*(int32_t row, Transform* grid)> onAcquireItem;
    std::function<void(int32_t row, SceneObject* cell)> onDestroyItem;

    // Clears the list, and loads it again from the first row.
    void Refresh();
    int32_t curItemNum() const { return static_cast<int32_t>(items.size()); }

    // A cell that must not be destroyed when its line is dropped. It is then only switched off, and destroyed when
    // another cell is held or the list ends.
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
    // Moves the view by that many lines towards the list's end.
    void Advance(int32_t lines);
    // Returns how far the view must move to show no empty space. Below 0 if it was pulled beyond the list's end.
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
