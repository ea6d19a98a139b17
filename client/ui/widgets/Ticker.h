// A ticker of four items that move to the left without end. An item that has left the screen moves behind the last one.
#pragma once

#include <vector>

#include "stage/objects/Component.h"

namespace hc {

class basketballLabel_subItem : public Component {
public:
    void setPosition(float x, float y);

    float _speed = 1;  // units per frame

protected:
    void OnUpdate(const StageTime& time) override;
};

class basketballLabel_sender : public Component {
protected:
    void OnStarted() override;
    void OnUpdate(const StageTime& time) override;

private:
    std::vector<Ref<SceneObject>> _items;
    size_t _curIndex = 0;  // index of the leftmost item, which moves to the end next
};

// Has no effect. Templates may contain it.
class BasketBallMatchLabel : public Component {};

}  // namespace hc
