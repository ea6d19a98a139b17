/*
 * Shows a long list with a fixed set of cells that take on new rows as the view moves. Init()
 * gathers the cells and UpdateListItem() gives them the first rows, so Init() has to come first.
 * After that, each late update compares the rows in view with the rows held, and ShowFrom() moves
 * cells from one end of the deque to the other. Placing, clicks and refilling all read a cell's
 * row from its object's name.
 */
#include "client/hallui/lists/LoopScrollView_Wq.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "base/ParseNumber.h"
#include "client/ui/Screens.h"
#include "stage/touch/BoxCollider.h"
#include "stage/touch/EventListener.h"
#include "stage/widgets/Grid.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/ScrollView.h"

namespace hc {

namespace {

// The name must stay a plain number. Code that renames a cell breaks its placing, its clicks and
// the scrolling.
int32_t RowOf(const SceneObject& cell) {
    return ParseStrict<int32_t>(cell.name);
}

}  // namespace

void LoopScrollView_Wq::OnCreated() {
    m_scrollView = object().GetComponentAbove<ScrollView>();
    m_grid = PartOf<Grid>(object(), ".");
    // The grid arranges the cells in the order of its children. This handler then moves them to the positions of their
    // rows.
    m_layouts = m_grid->onLayOut.Add([this] {
        for (const auto& cell : m_itemList) PutInPlace(cell->object());
    });
}

void LoopScrollView_Wq::Init(bool isClickable) {
    m_itemList.clear();
    m_clicks.clear();
    for (SceneObject* cell : object().children()) {
        // The size before the insertion numbers the children from 0 in their order in the grid.
        cell->name = std::to_string(m_itemList.size());
        m_itemList.emplace_back(cell->GetOrAdd<Widget>());
        if (!isClickable) continue;
        cell->GetOrAdd<BoxCollider>();
        m_clicks.push_back(EventListener::Get(*cell).onClick.Set([this](SceneObject& it) { OnClickListItem(it); }));
    }
}

void LoopScrollView_Wq::UpdateListItem(int32_t count) {
    // The grid is given the number of rows, not of cells: 200 for a list of 200 rows shown by 10
    // cells.
    m_MaxCount = m_grid->reservedCells = count;
    int32_t row = 0;
    for (const auto& cell : m_itemList) {
        cell->object().name = std::to_string(row);
        // With 8 cells and a count of 5, rows 0 to 4 are active. The other three cells are
        // switched off, but still get a name and a place.
        cell->object().SetActive(row++ < count);
        PutInPlace(cell->object());
    }
    m_scrollView->ResetPosition();
}

void LoopScrollView_Wq::SetDelegate(OnItemChange onItemChange, OnClickItem onClickItem) {
    m_pItemChangeCallBack = std::move(onItemChange);
    if (onClickItem) m_pOnClickItemCallBack = std::move(onClickItem);
}

void LoopScrollView_Wq::OnItemChangeMsg(SceneObject& cell) const {
    if (m_pItemChangeCallBack) m_pItemChangeCallBack(&cell);
}

void LoopScrollView_Wq::OnClickListItem(SceneObject& cell) const {
    // The row is read at the time of the click, so a cell that has been moved reports the row it
    // shows now.
    if (m_pOnClickItemCallBack) m_pOnClickItemCallBack(&cell, RowOf(cell));
}

// ---- scrolling

LoopScrollView_Wq::Rows LoopScrollView_Wq::VisibleRows() const {
    const Rect open = MapRect(m_scrollView->panel().rect(), m_scrollView->transform(), &transform());
    const Vector2 start = m_grid->PlaceOf(0);
    const bool isHorizontal = m_grid->arrangement == Arrangement::Horizontal;
    // The lower limit of 1 keeps the divisions below from dividing by zero.
    const float size = std::max(isHorizontal ? m_grid->cellWidth : m_grid->cellHeight, 1.0f);
    const float from = isHorizontal ? open.left - start.x : start.y - open.top;
    const float to = isHorizontal ? open.right - start.x : start.y - open.bottom;
    // A row reaches half a cell to either side of its place, hence the 0.5. With cells 100 high,
    // row 0 at y = 0 and a view from y = -70 down to -470, `from` is 70 and `to` is 470, which
    // gives rows 1 to 5.
    return {static_cast<int32_t>(std::floor(from / size + 0.5f)), static_cast<int32_t>(std::ceil(to / size - 0.5f))};
}

// When one side of the view has no hidden cell left, moves hidden cells there from the opposite side.
void LoopScrollView_Wq::OnLateUpdate(const StageTime& time) {
    const auto cells = static_cast<int32_t>(m_itemList.size());
    if (cells < 2 || m_MaxCount <= cells) return;
    const Rows seen = VisibleRows();
    int32_t first = RowOf(m_itemList.front()->object());
    const int32_t last = first + cells - 1;
    if (first < seen.first && last <= seen.last) {
        // Keeps one hidden cell after the view. With 8 cells on rows 0 to 7 and rows 3 to 7 in
        // view, `first` becomes min(3, 1) = 1, so row 8 is ready. The limit seen.first keeps the
        // first visible row covered if there are too few cells.
        first = std::min(seen.first, seen.last + 2 - cells);
    } else if (first >= seen.first && last > seen.last) {
        // The same towards the beginning: with 8 cells on rows 3 to 10 and rows 3 to 7 in view,
        // `first` becomes max(2, 0) = 2.
        first = std::max(seen.first - 1, seen.last + 1 - cells);
    }
    // The view can be pulled beyond the ends of the list, so the result is limited to rows that
    // exist. The upper limit is above 0 because shorter lists have returned already.
    ShowFrom(std::clamp(first, 0, m_MaxCount - cells));
}

void LoopScrollView_Wq::ShowFrom(int32_t first) {
    const auto cells = static_cast<int32_t>(m_itemList.size());
    const int32_t before = RowOf(m_itemList.front()->object());
    // After a long jump each cell moves once at most, whatever the distance.
    const int32_t changing = std::min(std::abs(first - before), cells);
    if (changing == 0) return;
    for (int32_t i = 0; i < changing; ++i) {
        const bool goesOn = first > before;
        // This has to be a copy, because the pop below removes the deque's own element.
        const Ref<Widget> cell = goesOn ? m_itemList.front() : m_itemList.back();
        if (goesOn) {
            m_itemList.pop_front();
            m_itemList.push_back(cell);
        } else {
            m_itemList.pop_back();
            m_itemList.push_front(cell);
        }
        // With 8 cells, going from row 0 to 2 names the two moved cells 8 and 9; going back from 2
        // to 0 names them 1 and 0. The name must be set first, since PutInPlace() and the handler
        // read it.
        cell->object().name = std::to_string(goesOn ? first + cells - changing + i : first + changing - 1 - i);
        PutInPlace(cell->object());
        OnItemChangeMsg(cell->object());
    }
    m_scrollView->InvalidateBounds();
}

void LoopScrollView_Wq::PutInPlace(SceneObject& cell) const {
    const Vector2 place = m_grid->PlaceOf(RowOf(cell));
    cell.transform.set_localPosition({place.x, place.y, cell.transform.localPosition().z});
}

}  // namespace hc
