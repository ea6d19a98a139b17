// A long list from a few cells: those that have left the view show other rows at its other end. It stands beside the
// Grid below a scroll view. Which rows are shown, and where, follows from where the view stands, however far it has
// gone since the last frame. A cell's name is the number of the row that it shows.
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

    // Its children become its cells.
    void Init(bool isClickable);
    // From the first of so many rows again.
    void UpdateListItem(int32_t count);
    // Without a new handler of clicks, the old one stays.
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
    Rows SeenRows() const;
    void ShowFrom(int32_t first);
    void PutInPlace(SceneObject& cell) const;

    std::deque<Ref<Widget>> m_itemList;  // in the order of their rows
    int32_t m_MaxCount = 0;
    OnItemChange m_pItemChangeCallBack;
    OnClickItem m_pOnClickItemCallBack;
    Ref<ScrollView> m_scrollView;
    Ref<Grid> m_grid;
    Subscription m_layouts;
    std::vector<Subscription> m_clicks;
};

}  // namespace hc
