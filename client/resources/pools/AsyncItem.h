// Spreads the making of a long list over frames: a script says how many items there are and how one is made, and this
// component asks for one in each frame.
#pragma once

#include <functional>

#include "stage/objects/Component.h"

namespace hc {

class AsyncItem : public Component {
public:
    std::function<void(int index, Transform& parent)> OnCreateItem;  // taking it away ends the build
    std::function<void()> OnLoadStart;
    std::function<void()> OnLoadFinish;

    // The build starts at the end of the frame. One that is running goes on beside it.
    void SetItemsCounter(int itemCounter);
    void StartLoad();

    void OnLateUpdate(const StageTime& time) override;

private:
    Routine Build();

    int _itemCount = 0;
    bool _isStart = false;
};

}  // namespace hc
