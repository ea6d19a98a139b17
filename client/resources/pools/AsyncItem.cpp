/*
 * SetItemsCounter() only raises a flag. The next OnLateUpdate() lowers it and starts the routine
 * Build(), which calls OnCreateItem for one index, waits a frame and goes on.
 */
#include "client/resources/pools/AsyncItem.h"

#include "stage/objects/SceneObject.h"

namespace hc {

void AsyncItem::SetItemsCounter(int itemCounter) {
    _itemCount = itemCounter;
    _isStart = true;
}

void AsyncItem::OnLateUpdate(const StageTime& time) {
    if (!std::exchange(_isStart, false)) return;
    if (OnLoadStart) OnLoadStart();
    StartLoad();
}

void AsyncItem::StartLoad() {
    if (object().activeInHierarchy() && OnCreateItem) StartRoutine(Build());
}

Routine AsyncItem::Build() {
    constexpr double kSecondsToSettle = 0.2;
    co_await NextFrame();
    // Both conditions are read again after each frame, so a changed count or a cleared function
    // also affects a running routine.
    for (int index = 0; index < _itemCount && OnCreateItem; ++index) {
        const auto create = OnCreateItem;  // a copy, since the function may clear OnCreateItem
        create(index, transform());
        co_await NextFrame();
    }
    co_await WaitSeconds(kSecondsToSettle);
    if (OnLoadFinish) OnLoadFinish();
}

}  // namespace hc
