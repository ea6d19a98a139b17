/*
 * Runs a fixed ring of items. Each item moves itself in its own update, and the sender only
 * decides when the front item goes to the back. No item is created or destroyed after the start.
 */
#include "client/ui/widgets/Ticker.h"

#include "client/ui/UIManager.h"
#include "stage/objects/SceneObject.h"

namespace hc {

namespace {

constexpr size_t kItems = 4;
constexpr Vector3 kSpacing = {584, 0, 0};

}  // namespace

void basketballLabel_subItem::setPosition(float x, float y) {
    transform().set_localPosition({x, y, 0});
}

void basketballLabel_subItem::OnUpdate(const StageTime& time) {
    setPosition(transform().localPosition().x - _speed, transform().localPosition().y);
}

void basketballLabel_sender::OnStarted() {
    for (size_t i = 0; i < kItems; ++i) {
        SceneObject* const item = UIManager::Current()->CreateUI("basketballLabel_subItem", &object());
        // Switches itself off, because OnUpdate() indexes all four items without a check.
        if (!item) return set_enabled(false);
        item->transform.set_localPosition(kSpacing * static_cast<float>(i));
        _items.emplace_back(item);
    }
}

void basketballLabel_sender::OnUpdate(const StageTime& time) {
    // The last item is the one before _curIndex in the ring: for 0 it is (0 + 3) % 4 = 3.
    const Vector3 last = _items[(_curIndex + kItems - 1) % kItems]->transform.localPosition();
    if (last.x >= 10) return;
    // Measured from the last item, so the gap stays 584 even if that item has passed the limit:
    // from x = 8 the new place is 592.
    _items[_curIndex]->transform.set_localPosition(last + kSpacing);
    _curIndex = (_curIndex + 1) % kItems;
}

}  // namespace hc
