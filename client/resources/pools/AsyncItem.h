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

    // Sets the number of items, and starts to create them in the next frame. An earlier call that is still creating
    // items isn't stopped.
    void SetItemsCounter(int itemCounter);
    void StartLoad();

    void OnLateUpdate(const StageTime& time) override;

private:
    Routine Build();

    int _itemCount = 0;
    bool _isStart = false;
};

}  // namespace hc
