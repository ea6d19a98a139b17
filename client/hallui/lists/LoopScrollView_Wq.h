// A virtual list: a few cells show a list of any length. Cells that leave the view on one side are moved to the other
// side, where they show other rows. This works however far the view has moved since the last frame. A cell's name is
// the number of its row. Add this component to a Grid that is a descendant of a scroll view.
#pragma once

#include <deque>
#include <functional>
#include <vector>

#include "base/Event.h"
#include "stage/objects/SceneObject.h"
#include "stage/widgets/Widget.h"

namespace hc {

class Grid;
class ScrollView;

class LoopScrollView_Wq : public Component {
public:
    using OnItemChange = std::function<void(SceneObject* cell)>;
    using OnClickItem = std::function<void(SceneObject* cell, int32_t row)>;

    // Makes the grid's children the cells of the list.
    void Init(bool isClickable);
    // Sets the number of rows, and scrolls to the first one. Doesn't call `onItemChange`, so the caller must fill the
    // cells.
    void UpdateListItem(int32_t count);
    // Sets both handlers. If `onClickItem` is empty, the old one stays.
    void SetDelegate(OnItemChange onItemChange, OnClickItem onClickItem);

    const std::deque<Ref<Widget>>& GetItemList() const { return m_itemList; }
    template <class T>
    std::vector<T*> GetItemList() const {
        std::vector<T*> parts;
        for (const auto& cell : m_itemList) parts.push_back(cell->object().GetComponent<T>());
        return parts;
    }
    template <class T>
    std::vector<T*> GetItemListInChildren() const {
        std::vector<T*> parts;
        for (const auto& cell : m_itemList) parts.push_back(cell->object().GetComponentBelow<T>());
        return parts;
    }

    void OnItemChangeMsg(SceneObject& cell) const;
    void OnClickListItem(SceneObject& cell) const;

protected:
    void OnCreated() override;
    void OnLateUpdate(const StageTime& time) override;

private:
    struct Rows {
        int32_t first, last;
    };
    Rows VisibleRows() const;
    void ShowFrom(int32_t first);
    void PutInPlace(SceneObject& cell) const;

    std::deque<Ref<Widget>> m_itemList;  // cells in the order of their rows
    int32_t m_MaxCount = 0;
    OnItemChange m_pItemChangeCallBack;
    OnClickItem m_pOnClickItemCallBack;
    Ref<ScrollView> m_scrollView;
    Ref<Grid> m_grid;
    Subscription m_layouts;
    std::vector<Subscription> m_clicks;
};

}  // namespace hc
