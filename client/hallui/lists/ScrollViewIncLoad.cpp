/*
 * Keeps a window of consecutive rows in `items`, starting at startIndex, and moves it when a drag
 * ends beyond either end. Refresh() loads the first rows; later OnDragFinished() measures the
 * pull, loads lines on that side, removes surplus lines on the other and lays out the grid. Lines
 * added or removed at the front shift all the others, so Advance() scrolls by the same distance to
 * keep the visible cells in place. onAcquireItem must be set before Refresh(), or the list stays
 * empty.
 */
#include "client/hallui/lists/ScrollViewIncLoad.h"

#include <algorithm>
#include <cmath>

#include "base/Debug.h"
#include "client/ui/Screens.h"
#include "stage/widgets/Grid.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/ScrollView.h"
#include "stage/widgets/UIRoot.h"

namespace hc {

namespace {

// A pull of up to this distance counts as none.
constexpr float kSlack = 2;

}  // namespace

void ScrollViewIncLoad::OnCreated() {
    scroll = PartOf<ScrollView>(object(), ".");
    grid = object().GetComponentBelow<Grid>(Inactive::Include);
    if (!grid) return Debug::LogError("ScrollViewIncLoad needs a grid.");
    // At least 1, because the line counts are divided by it.
    maxPerLine = std::max(grid->cellsPerLine, 1);
    // If `cellsPerLine` is 0, the grid has a single line, which grows in the direction of `arrangement`. Otherwise the
    // grid gets more lines, so it grows in the other direction.
    isHorizontal = (grid->arrangement == Arrangement::Horizontal) == (grid->cellsPerLine <= 0);
}

void ScrollViewIncLoad::OnEnabled() {
    if (grid) m_dragEnd = scroll->onDragFinished.Add([this] { OnDragFinished(); });
}

void ScrollViewIncLoad::set_holdItem(SceneObject* cell) {
    // Drop() switches a held cell off when its row is removed, so it is no longer in the list and
    // has to be destroyed here. An active one still shows its row.
    if (_holdItem && !_holdItem->activeSelf()) _holdItem->Destroy();
    _holdItem = cell;
}

void ScrollViewIncLoad::Refresh() {
    startIndex = 0;
    items.clear();
    CommonFunction::ClearGridChild(&grid->object());
    const Vector2 view = scroll->panel().viewSize();
    LoadItems(true, isHorizontal ? view.x : view.y);
    grid->LayOut();
    scroll->ResetPosition();
}

void ScrollViewIncLoad::OnDragFinished() {
    const float offset = Overshoot();
    if (std::abs(offset) <= kSlack) return;
    LoadItems(offset < 0, std::abs(offset));
    DestroyOverflow(offset < 0);
    grid->LayOut();
    scroll->InvalidateBounds();
    // If the new lines fill the gap, the spring and the momentum would only carry the view away
    // from them. If there were no more rows, the gap remains and the spring pulls the list back.
    if (std::abs(Overshoot()) >= kSlack) return;
    scroll->DisableSpring();
    scroll->momentum = {};
}

// ---- loading and removing lines

void ScrollViewIncLoad::LoadItems(bool isLoadNext, float totalSpace) {
    // A pull of 250 with lines of 100 gives 3 lines, plus 3 in advance: 6. Exceeding maxLineNum is
    // only logged, and the lines are still loaded.
    const int32_t lines = static_cast<int32_t>(std::ceil(totalSpace / lineSize())) + preloadLineNum;
    if (lines > maxLineNum) Debug::LogError("ScrollViewIncLoad, num of line to load is larger than max line.");
    Debug::LogFormat("ScrollViewIncLoad, load line num: {0} totalSpace:{1} itemSize:{2}", lines, totalSpace,
                     lineSize());
    if (!onAcquireItem) return;

    const int32_t oldStart = startIndex;
    for (int32_t left = lines * maxPerLine; left > 0 && (isLoadNext || startIndex > 0); --left) {
        // Both indexes follow the window as it grows, so each pass asks for the next row outward.
        // Going back ends at row 0, going on ends when no cell is returned.
        SceneObject* const cell = onAcquireItem(isLoadNext ? endIndex() : startIndex - 1, &grid->transform());
        if (!cell) break;
        if (isLoadNext) {
            items.emplace_back(cell);
        } else {
            // The grid's children must have the same order as `items`.
            cell->SetSiblingIndex(0);
            items.emplace_front(cell);
            --startIndex;
        }
    }
    // Going on leaves startIndex alone, which gives 0 and no scrolling. Going back from row 30 to
    // 18 with 3 per line gives 4 lines.
    Advance((oldStart - startIndex) / maxPerLine);
}

void ScrollViewIncLoad::DestroyOverflow(bool isDestroyFront) {
    if (isDestroyFront) {
        // Only whole lines leave the front, so that the remaining rows keep their columns. With
        // 100 cells, 3 per line and a maximum of 30 lines, 34 lines are counted and 4 are removed,
        // which is 12 cells.
        const int32_t lines = std::max((curItemNum() + maxPerLine - 1) / maxPerLine - maxLineNum, 0);
        for (int32_t left = lines * maxPerLine; left > 0 && !items.empty(); --left) {
            Drop(startIndex++, items.front().get());
            items.pop_front();
        }
        return Advance(-lines);
    }
    // Nothing follows these cells, so single ones can go and no scrolling is needed: 100 cells
    // with a limit of 90 lose 10. A negative surplus removes nothing.
    const int32_t surplus = curItemNum() - maxLineNum * maxPerLine;
    Debug::LogFormat("ScrollViewIncLoad, destroy end num: {0}", surplus);
    for (int32_t left = surplus; left > 0 && !items.empty(); --left) {
        Drop(endIndex() - 1, items.back().get());
        items.pop_back();
    }
}

void ScrollViewIncLoad::Drop(int32_t row, SceneObject* cell) {
    if (!cell) return;
    // The handler runs first, while the cell still exists.
    if (onDestroyItem) onDestroyItem(row, cell);
    if (cell != _holdItem.get()) return cell->DestroyNow();
    UIRoot* const root = object().GetComponentAbove<UIRoot>();
    cell->SetActive(false);
    // Outside the grid, the held cell is no longer among the children that Refresh() clears.
    cell->SetParent(root ? &root->object() : nullptr);
}

// ---- scrolling

void ScrollViewIncLoad::Advance(int32_t lines) {
    const float way = static_cast<float>(lines) * lineSize();
    // Going on moves the content left or up: 2 lines of 100 give x = -200 or y = 200.
    if (lines != 0) scroll->MoveRelative(isHorizontal ? Vector2{-way, 0} : Vector2{0, way});
}

float ScrollViewIncLoad::Overshoot() {
    const Vector2 offset = scroll->panel().ConstrainOffset(scroll->bounds());
    return isHorizontal ? -offset.x : offset.y;
}

float ScrollViewIncLoad::lineSize() const {
    return std::max(isHorizontal ? grid->cellWidth : grid->cellHeight, 1.0f);
}

}  // namespace hc
