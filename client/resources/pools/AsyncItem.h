// Creates the items of a long list over several frames, one in each. A script sets the number of items, and the
// function that creates one.
#pragma once

#include <functional>

#include "stage/objects/Component.h"

namespace hc {

class AsyncItem : public Component {
public:
    std::function<void(int index, Transform& parent)> OnCreateItem;  // clearing it stops the creation of further items
    std::function<void()> OnLoadStart;
    std::function<void()> OnLoadFinish;

    // Starts to create items at the end of the frame. Doesn't stop an earlier call whose items are still being created.
    void SetItemsCounter(int itemCounter);
    void StartLoad();

    void OnLateUpdate(const StageTime& time) override;

private:
    Routine Build();

    int _itemCount = 0;
    bool _isStart = false;
};

}  // namespace hc
