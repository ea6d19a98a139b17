/*
 * Fills a grid from a routine that spreads the work over frames. Refresh() only notes the request;
 * the next OnPose() or OnLateUpdate() starts Load(), which reuses or creates a cell for each row
 * and has OnFillItemData fill it. goList holds the cells by row and is shared with WrapContent(),
 * which switches cells on and off as the view moves. Refresh() therefore stops listening to the
 * scrolling, and Load() resumes it once the rows are filled. The second class lays out scroll
 * views again during an opening animation.
 */
#include "client/hallui/lists/ScrollViewAsyncLoadItem.h"

#include <algorithm>
#include <utility>

#include "base/Debug.h"
#include "client/resources/ResourceTag.h"
#include "client/ui/Screens.h"
#include "client/ui/UIManager.h"
#include "stage/play/Animator.h"
#include "stage/play/ClipPlayer.h"
#include "stage/touch/UICamera.h"
#include "stage/widgets/Grid.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/ScrollView.h"

namespace hc {

namespace {

constexpr int32_t kBaseCount = 50;  // number of cells that stay active during loading, even far from the view
constexpr int32_t kLinesRefilledPerFrame = 4;
constexpr int32_t kLinesHiddenPerFrame = 2;

}  // namespace

void ScrollViewAsyncLoadItem::OnCreated() {
    scroll = PartOf<ScrollView>(object(), ".");
    grid = object().GetComponentBelow<Grid>(Inactive::Include);
    // Without a grid the component stays idle, as StartLoad() tests for it again.
    if (!grid) return Debug::LogError("ScrollViewAsyncLoadItem needs a grid.");
    grid->hidesInactive = false;  // inactive cells keep their positions in the grid
    ListenToScrolling();
    if (std::exchange(scroll->dragEffect, DragEffect::MomentumAndSpring) != DragEffect::MomentumAndSpring) {
        Debug::LogWarning("ScrollViewAsyncLoadItem has changed its scroll view's drag effect to MomentumAndSpring.");
    }
}

void ScrollViewAsyncLoadItem::ListenToScrolling() {
    m_moves = scroll->panel().onClipMove.Set([this](Panel&) { WrapContent(); });
}

// ---- filling

void ScrollViewAsyncLoadItem::Refresh(int32_t count) {
    itemCount = count;
    isStartLoad = true;
    m_load.Stop();  // the routine that is still loading would show outdated rows
    // WrapContent() can remove entries from goList and lower itemCount, which would shift rows
    // while Load() is counting through them.
    m_moves = {};
}

void ScrollViewAsyncLoadItem::StartRequestedLoad() {
    // The flag is cleared before the start, so OnPose() and OnLateUpdate() of one frame don't both
    // start a load.
    if (std::exchange(isStartLoad, false)) StartLoad();
}

void ScrollViewAsyncLoadItem::StartLoad() {
    if (!object().activeInHierarchy() || !grid) return;
    // Nothing can be filled, so only the listening that Refresh() has ended is restored.
    if (!OnFillItemData) return ListenToScrolling();
    m_load.Stop();
    // Only the end of Load() clears this. If the routine is cut short, it stays true and
    // OnEnabled() requests a new load.
    m_isLoading = true;
    grid->reservedCells = itemCount;
    m_load = StartRoutine(Load());
}

Routine ScrollViewAsyncLoadItem::Load() {
    int32_t row = 0;
    for (; row < itemCount; ++row) {
        // This must be worked out before CellFor(), which lengthens goList: afterwards every row
        // would count as a refilled one. With 3 columns, 12 old cells are refilled per frame.
        const int32_t perFrame = row < std::ssize(goList) ? kLinesRefilledPerFrame * columns() : LoadCountOnce;
        SceneObject* const cell = CellFor(row);
        if (!cell) break;
        SetGameObjectActive(*cell, row < kBaseCount || !hidesFarCells());
        if (OnFillItemData) OnFillItemData(row, cell);
        if (row == 0) scroll->ResetPosition();
        // The test for 0 also prevents a division by zero. With 12 per frame, the routine pauses
        // after rows 11 and 23.
        if (perFrame != 0 && (row + 1) % perFrame == 0) co_await NextFrame();
    }
    ListenToScrolling();
    for (; row < std::ssize(goList); ++row) {
        // Spare cells are switched off but stay in goList, where a longer list finds them again.
        // An entry can be empty, hence the test.
        if (const auto& spare = goList[static_cast<size_t>(row)]) spare->SetActive(false);
        if (row % (kLinesHiddenPerFrame * columns()) == 0) co_await NextFrame();
    }
    co_await NextFrame();
    m_isLoading = false;
    // Shortens the list if a cell couldn't be created: if a new list of 20 rows fails at row 5,
    // goList has 5 entries and itemCount becomes 5.
    itemCount = grid->reservedCells = std::min(itemCount, static_cast<int32_t>(goList.size()));
    grid->LayOut();
    scroll->ResetPosition();
    WrapContent();
    // The member is emptied before the call, so a handler that sets a new OnLoadComplete doesn't
    // lose it.
    if (const auto done = std::exchange(OnLoadComplete, nullptr)) done();
}

SceneObject* ScrollViewAsyncLoadItem::CellFor(int32_t row) {
    const auto place = static_cast<size_t>(row);
    if (place < goList.size() && goList[place]) return goList[place].get();
    SceneObject* const cell = UIManager::Current()->CreateUI(PrefabName, &grid->object(), ResourceTag::etDefault);
    if (!cell) {
        Debug::LogErrorFormat("cannot create {0}, please check!", PrefabName);
        return nullptr;
    }
    cell->SetSiblingIndex(place);
    const Vector2 at = grid->PlaceOf(row);
    // The grid is laid out only at the end of the load, and SetGameObjectActive() needs the
    // position before that.
    cell->transform.set_localPosition({at.x, at.y, 0});
    // An empty entry in the middle is filled without shortening the list: place 3 of 10 leaves 10
    // entries, place 10 makes 11.
    goList.resize(std::max(goList.size(), place + 1));
    goList[place] = cell;
    return cell;
}

int32_t ScrollViewAsyncLoadItem::columns() const {
    return std::max(grid->cellsPerLine, 1);
}

// ---- switching off cells far from the view

bool ScrollViewAsyncLoadItem::hidesFarCells() const {
    return NeedSetGOActive && !scroll->canMoveHorizontally();
}

void ScrollViewAsyncLoadItem::SetGameObjectActive(SceneObject& cell, bool inLoadingList) const {
    if (inLoadingList) return cell.SetActive(true);
    const UICamera* const fingers = UICamera::Current();
    // A cell that is being held keeps its state, however far it has moved from the view.
    if (!hidesFarCells() || (fingers && fingers->IsHolding(cell))) return;
    const Panel& panel = scroll->panel();
    const float above = cell.transform.localPosition().y - panel.clipOffset().y, height = panel.viewSize().y;
    // Cells stay on up to one view height above and two below the clip offset. With a height of
    // 600 and an offset of -1000, a cell at y = -1900 gives -900 and is on; one at -2300 gives
    // -1300 and is off.
    const bool isNear = above > -2 * height && above < height;
    if (isNear == cell.activeSelf()) return;
    cell.SetActive(isNear);
    scroll->InvalidateBounds();
}

void ScrollViewAsyncLoadItem::WrapContent() {
    for (size_t place = 0; std::cmp_less(place, itemCount) && place < goList.size();) {
        if (goList[place]) {
            SetGameObjectActive(*goList[place++], false);
        } else {
            // The later cells move down one place, so `place` isn't increased and the next cell is
            // tested at the same index.
            goList.erase(goList.begin() + static_cast<ptrdiff_t>(place));
            grid->reservedCells = --itemCount;
        }
    }
}

// ---- ScrollViewUIOrder

Routine ScrollViewUIOrder::WaitForHalfOfClip() {
    const Ref<Animator> animator = object().GetComponent<Animator>();
    if (!animator) co_return;
    if (!animator->state()) co_await NextFrame();  // the Animator is enabled after this component
    // The Animator is tested again because it may have gone during the wait. A clip of 0.6 seconds
    // gives a wait of 0.3; without a state the layout follows without this delay.
    co_await WaitSeconds(animator && animator->state() ? animator->state()->clip->length / 2 : 0);
    OnAnimationFinish();
}

void ScrollViewUIOrder::OnAnimationFinish() {
    for (ScrollView* view : object().GetComponentsBelow<ScrollView>()) {
        // Switching a view off and on also runs OnEnabled() of its components, so a
        // ScrollViewAsyncLoadItem that is still loading starts its load again.
        view->object().SetActive(false);
        view->object().SetActive(true);
        for (ChildLayout* layout : view->object().GetComponentsBelow<ChildLayout>()) layout->LayOutLater();
    }
}

}  // namespace hc
