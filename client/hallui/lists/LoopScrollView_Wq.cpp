#include "client/hallui/lists/LoopScrollView_Wq.h"

#include <string>

#include "base/ParseNumber.h"
#include "client/ui/Screens.h"
#include "stage/touch/BoxCollider.h"
#include "stage/touch/EventListener.h"
#include "stage/widgets/Grid.h"
#include "stage/widgets/ScrollView.h"

namespace hc {

namespace {

int32_t RowOf(const SceneObject& cell) {
    return ParseStrict<int32_t>(cell.name);
}

}  // namespace

void LoopScrollView_Wq::OnCreated() {
    m_scrollView = object().GetComponentAbove<ScrollView>();
    const Grid& grid = PartOf<Grid>(object(), ".");
    m_step =
        grid.arrangement == Arrangement::Horizontal ? Vector3{grid.cellWidth, 0, 0} : Vector3{0, -grid.cellHeight, 0};
}

void LoopScrollView_Wq::Init(bool isClickable) {
    m_itemList.clear();
    m_clicks.clear();
    for (SceneObject* cell : object().children()) {
        cell->name = std::to_string(m_itemList.size());
        Widget* const widget = cell->GetComponent<Widget>();
        m_itemList.emplace_back(widget ? *widget : cell->AddComponent<Widget>());
        if (!isClickable) continue;
        if (!cell->GetComponent<BoxCollider>()) cell->AddComponent<BoxCollider>();
        m_clicks.push_back(EventListener::Get(*cell).onClick.Set([this](SceneObject& it) { OnClickListItem(it); }));
    }
}

void LoopScrollView_Wq::UpdateListItem(int32_t count) {
    m_MaxCount = count;
    int32_t row = 0;
    for (const auto& cell : m_itemList) {
        cell->object().name = std::to_string(row);
        cell->object().SetActive(row++ < count);
    }
}

void LoopScrollView_Wq::SetDelegate(OnItemChange onItemChange, OnClickItem onClickItem) {
    m_pItemChangeCallBack = std::move(onItemChange);
    if (onClickItem) m_pOnClickItemCallBack = std::move(onClickItem);
}

void LoopScrollView_Wq::OnItemChangeMsg(SceneObject& cell) const {
    if (m_pItemChangeCallBack) m_pItemChangeCallBack(&cell);
}

void LoopScrollView_Wq::OnClickListItem(SceneObject& cell) const {
    if (m_pOnClickItemCallBack) m_pOnClickItemCallBack(&cell, RowOf(cell));
}

// One cell a frame. Until an end is reached the view may leave its cells, since more will come.
void LoopScrollView_Wq::OnLateUpdate(const StageTime& time) {
    if (m_itemList.size() < 2) return;
    const Ref<Widget> first = m_itemList.front(), last = m_itemList.back();
    const bool goesBack = first->isVisible();
    if (goesBack == last->isVisible()) return;
    const SceneObject& anchor = (goesBack ? first : last)->object();
    SceneObject& mover = (goesBack ? last : first)->object();

    const int32_t row = RowOf(anchor);
    m_scrollView->restrictsWithinPanel = row <= 0 || row >= m_MaxCount - 1;
    if (m_scrollView->restrictsWithinPanel) return;

    if (goesBack) {
        m_itemList.pop_back();
        m_itemList.push_front(last);
    } else {
        m_itemList.pop_front();
        m_itemList.push_back(first);
    }
    mover.transform.set_localPosition(anchor.transform.localPosition() + m_step * (goesBack ? -1.0f : 1.0f));
    mover.name = std::to_string(goesBack ? row - 1 : row + 1);
    m_scrollView->InvalidateBounds();
    OnItemChangeMsg(mover);
}

}  // namespace hc
